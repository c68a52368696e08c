// Numbers as cells write them, whatever the device's language: "." is the decimal point, white space around is
// allowed, an empty text is 0 or false. Any other text throws FormatError.
#pragma once
#include <stdexcept>
#include <string_view>
#include <vector>

namespace data {

class FormatError : public std::runtime_error {
 public:
  FormatError(std::string_view text, std::string_view kind);
};

int ParseInt(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool ParseBool(std::string_view text);  // "true" or "false" in any letter case

// The parts between the separators; empty ones count. A list in one cell is split at "|" and "#".
std::vector<std::string_view> Split(std::string_view text, std::string_view separators = "|#");

}  // namespace data
