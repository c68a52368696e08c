// The words in which value_rules.cpp says what a column promises.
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

// Each value.
Check Above(double bound);
Check AtLeast(double least);
Check Between(double least, double most);
Check NotAbove(std::string_view otherColumn);
Check Below(std::string_view otherColumn);
Check OneOf(std::string_view words);
// It is the name or the key of a record of one of these tables. Only the second allows "None", 0 and nothing.
Check KeyOf(std::string_view tables, Filter filter = {});
Check KeyOrNoneOf(std::string_view tables, Filter filter = {});

// The values together.
Check Reaches(int count);  // there are so many at least
Check Rises();
Check NeverFalls();
Check CountsFrom(int first);
Check Weights();  // none is negative, and not all are 0
// With their ends in `endColumn`, they make bands that hold each number from `first` to `last` exactly once.
Check Bands(std::string_view endColumn, int first, int last);

// A check of some of the values.
Check EverySecond(Check check);  // the first, the third and so on
Check TheLast(Check check);

struct Rule {
  std::string_view table;
  std::string_view columns;  // parted by spaces; a * stands for any letters or digits
  Check check;
  std::string_view reason;
  Filter filter = {};
};

// Throws when a name of its columns fits none of the sheet, so that a renamed column cannot slip from its rule.
void Apply(const Rule& rule, Report& report);
