/*
 * Turns typed text into the values that commands take, with one ReadText for each type; ReadValue
 * calls the one that fits the parameter. Values of several numbers go through LeadingNumbers,
 * which splits at commas and gives either the full count or nothing. Some readers write to `value`
 * even when they fail, so it counts only after a return of true.
 */
#include "tools/console/command_values.h"

#include <algorithm>
#include <cmath>

namespace tools {
namespace {

using core::FInt;

// The first `count` of the numbers between commas; further pieces are ignored. Empty when one is missing or wrong.
template <class T>
std::vector<T> LeadingNumbers(const std::string& text, size_t count) {
  constexpr T Largest = 1'000'000;  // the square of a fixed-point number must fit
  std::vector<T> numbers;
  for (const std::string& piece : ParseParameterString(text)) {
    const std::optional<T> number = engine::ParseNumber<T>(piece);
    // A number out of range ends the reading just as a wrong piece does: for a count of 2,
    // "3,2000000" gives an empty list and not the 3 alone.
    if (!number || *number > Largest || *number < -Largest) break;
    numbers.push_back(*number);
    if (numbers.size() == count) return numbers;
  }
  return {};
}

// Rounds to the nearest raw step instead of cutting off: if One were 1000, 0.0006 would become the
// raw value 1 and not 0.
FInt NearestFixed(double number) { return FInt::FromRaw(std::llround(number * FInt::One)); }

template <class T>
bool ReadNumber(const std::string& text, T& value) {
  const std::optional<T> number = engine::ParseNumber<T>(text);
  value = number.value_or(0);
  return number.has_value();
}

}  // namespace

std::vector<std::string> SplitOutsideQuotes(std::string_view text, std::string_view separators) {
  std::string lines(text);
  bool inQuotes = false;
  for (char& letter : lines) {
    // Separators become line feeds, so a single split serves for all of them. With space and comma
    // as separators, play "a, b",c gives the pieces play, then a, b in one, then c.
    if (!inQuotes && separators.find(letter) != separators.npos) letter = '\n';
    if (letter == '"') inQuotes = !inQuotes;
  }
  std::vector<std::string> pieces;
  for (std::string_view piece : engine::Split(lines, "\n")) {
    // Tested before the quotes are removed, so a typed "" survives as an empty piece while a gap
    // between separators vanishes: "1,,2" has two pieces.
    if (piece.empty()) continue;
    while (piece.starts_with('"')) piece.remove_prefix(1);
    while (piece.ends_with('"')) piece.remove_suffix(1);
    pieces.emplace_back(piece);
  }
  return pieces;
}

bool ReadText(const std::string& text, int& value) { return ReadNumber(text, value); }
bool ReadText(const std::string& text, float& value) { return ReadNumber(text, value); }

bool ReadText(const std::string& text, bool& value) {
  const std::string word = engine::LowerCase(text);
  value = word == "true";
  return value || word == "false";
}

bool ReadText(const std::string& text, std::string& value) {
  value = text;
  return true;
}

bool ReadText(const std::string& text, std::vector<int>& value) {
  // Each piece adds its element before it is read, so after a failure the list ends with a 0. Text
  // without pieces gives an empty list and true.
  return std::ranges::all_of(ParseParameterString(text),
                             [&](const std::string& piece) { return ReadNumber(piece, value.emplace_back()); });
}

bool ReadText(const std::string& text, battle::ETeamSide& value) {
  // The position of a name is the number of its side, so "Team2" and "2" both give the value 2.
  constexpr std::string_view Names[] = {"none", "team1", "team2", "all"};
  for (int side = 0; side < std::ssize(Names); ++side) {
    value = battle::ETeamSide(side);
    if (engine::LowerCase(text) == Names[side] || text == std::to_string(side)) return true;
  }
  return false;
}

bool ReadText(const std::string& text, core::FVector2& value) {
  const std::vector<double> n = LeadingNumbers<double>(text, 2);
  if (!n.empty()) value = {NearestFixed(n[0]), NearestFixed(n[1])};
  return !n.empty();
}

bool ReadText(const std::string& text, core::Sector& value) {
  std::vector<FInt> n;
  std::ranges::transform(LeadingNumbers<double>(text, 6), std::back_inserter(n), NearestFixed);
  if (!n.empty()) value = core::Sector({n[0], n[1]}, n[2], n[3], {n[4], n[5]});
  return !n.empty();
}

bool ReadText(const std::string& text, battle::CellCoord& value) {
  const std::vector<int> n = LeadingNumbers<int>(text, 2);
  if (!n.empty()) value = {n[0], n[1]};
  return !n.empty();
}

bool ReadText(const std::string& text, battle::Tint& value) {
  // Four numbers are tried first, because LeadingNumbers ignores further pieces and a try with
  // three would drop the last of "1,0,0,0.5". With "1,0,0" the first try comes back empty, the
  // second succeeds, and the fourth number becomes 1.
  std::vector<float> n = LeadingNumbers<float>(text, 4);
  if (n.empty()) n = LeadingNumbers<float>(text, 3);
  if (!n.empty()) value = {n[0], n[1], n[2], n.size() > 3 ? n[3] : 1};
  return !n.empty();
}

}  // namespace tools
