// Numbers as cells write them, whatever the device's language: "." is the decimal point, white space around is
// allowed, an empty text is 0 or false. Any other text throws FormatError.
#pragma once
#include <stdexcept>
#include <string_view>
#include <vector>

#include "engine/base/strings.h"

namespace data {

class FormatError : public std::runtime_error {
 public:
  FormatError(std::string_view text, std::string_view kind);
};

int ParseInt(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool ParseBool(std::string_view text);  // "true" or "false" in any letter case

// The items of a list in one cell.
inline std::vector<std::string_view> SplitCell(std::string_view cell) { return engine::Split(cell, "|#"); }

}  // namespace data
