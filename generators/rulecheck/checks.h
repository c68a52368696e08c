// The checks of which value_rules.cpp makes its rules for columns.
#pragma once
#include <functional>
#include <string>

#include "sheets.h"

// The values that a check sees together. A column of single values is one series down the sheet, in which an empty
// cell is 0, as it is to the game. A column of lists has a series for each list.
struct Series {
  std::vector<Item> items;
  Report::Place start;
  std::function<std::vector<Item>(std::string_view column)> Beside;  // the same records' items in another column
  std::function<void(const Report::Place&, std::string_view fault)> Complain;
};
using Check = std::function<void(const Series&)>;

// These check each value alone.
Check Above(double bound);
Check AtLeast(double least);
Check Between(double least, double most);
Check NotAbove(std::string_view otherColumn);
Check Below(std::string_view otherColumn);
// In a word, * stands for any letters or digits, and ? for one. `unlisted` has more words, a blank before each, too
// many to be told.
Check OneOf(std::string words, std::string unlisted = "");
// The value is the name or the key of a record in one of these tables. KeyOrNoneOf also allows "None", 0 and an empty
// cell.
Check KeyOf(std::string_view tables, Filter filter = {});
Check KeyOrNoneOf(std::string_view tables, Filter filter = {});

// These check all values of a series together.
Check Reaches(int count);  // at least so many values
Check Rises();
Check NeverFalls();
Check CountsFrom(int first);
Check Weights();  // none is negative, and not all are 0
// The values begin bands that end at the values of `endColumn`. Each number from `first` to `last` lies in exactly one
// band.
Check Bands(std::string_view endColumn, int first, int last);

// These apply another check to some of the values.
Check EverySecond(Check check);  // the first, the third and so on
Check TheLast(Check check);

struct Rule {
  std::string_view table;
  std::string_view columns;  // parted by spaces; a * stands for any letters or digits
  Check check;
  std::string_view reason;
  Filter filter = {};
};

// Checks the table's sheet. Throws when a column name of the rule matches no column, so that a renamed column does not
// lose its rule unnoticed.
void Apply(const Rule& rule, Report& report);
