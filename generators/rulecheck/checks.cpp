/*
 * Makes checks as closures and runs them over the columns of a rule. Apply resolves the rule's
 * column patterns, gathers the chosen cells of each column into series, and hands these to the
 * check. A check reads the items, may ask the series for another column's, and sends a breach
 * through Complain, which adds column and reason for the report.
 */
#include "checks.h"

#include <fnmatch.h>

#include <set>

namespace {

using Column = data::CsvSpreadSheet::HeaderRecord;

// In the pattern, * stands for any letters or digits, and ? for one.
bool Fits(std::string_view text, std::string_view pattern) {
  return fnmatch(std::string(pattern).c_str(), std::string(text).c_str(), 0) == 0;
}

double NumberOf(const Item& item) { return data::ParseDouble(item.text); }
std::string_view Shown(const Item& item) { return item.text.empty() ? "empty" : item.text; }

Check Each(std::function<bool(const Item&)> holds, std::string demand) {
  return [=](const Series& series) {
    for (const Item& item : series.items)
      if (!holds(item)) series.Complain(item.place, fmt::format("is {}, but must be {}", Shown(item), demand));
  };
}

// Only neighbours are compared, so a series of one value or none passes. With Rises, 1 5 3 4 gives
// one complaint, for the 3, as the 4 is held against the 3 and not the 5.
Check EachAfterTheLast(std::function<bool(double last, double next)> holds, std::string_view demand) {
  return [=](const Series& series) {
    for (size_t i = 1; i < series.items.size(); ++i) {
      const Item &last = series.items[i - 1], &next = series.items[i];
      if (!holds(NumberOf(last), NumberOf(next)))
        series.Complain(next.place, fmt::format("is {} after {}, but must {}", Shown(next), Shown(last), demand));
    }
  };
}

Check Beside(std::string_view otherColumn, std::function<bool(double value, double other)> holds,
             std::string_view fault) {
  return [=](const Series& series) {
    const std::vector<Item> others = series.Beside(otherColumn);
    // Pairs go by position; what the longer list has beyond the shorter is passed over.
    for (size_t i = 0; i < std::min(series.items.size(), others.size()); ++i) {
      const Item& item = series.items[i];
      if (!holds(NumberOf(item), NumberOf(others[i])))
        series.Complain(item.place, fmt::format("is {}, {} {} in {}", item.text, fault, Shown(others[i]), otherColumn));
    }
  };
}

// The sheets are read when the check is made, not when it runs, so the resource folders must be
// set by then. Name and key both count: a record Sword with key 7 lets "Sword" and "7" pass.
Check Key(std::string_view tables, Filter filter, std::set<std::string, std::less<>> allowed) {
  for (const std::string_view table : engine::Split(tables, " ")) {
    for (const Record& record : SheetOf(table).Records())
      if (filter.Takes(table, record)) allowed.insert({record.KeyName, std::to_string(record.KeyValue)});
  }
  std::string demand = fmt::format("a record of {}", fmt::join(engine::Split(tables, " "), " or "));
  if (!filter.column.empty())
    demand += fmt::format(" whose {} is {}{}", filter.column, filter.isExcept ? "not " : "", filter.values);
  return Each([=](const Item& item) { return allowed.contains(item.text); }, demand);
}

std::vector<Column> ColumnsOf(const Rule& rule) {
  std::vector<Column> columns;
  for (const std::string_view name : engine::Split(rule.columns, " ")) {
    // The size before tells whether this pattern found anything. A column that fits two patterns
    // is listed twice, and so checked twice.
    const size_t before = columns.size();
    for (const Column& column : SheetOf(rule.table).Header())
      if (Fits(column.Name, name)) columns.push_back(column);
    if (columns.size() == before) throw std::runtime_error(fmt::format("{} has no column {}", rule.table, name));
  }
  return columns;
}

void ApplyToColumn(const Rule& rule, const Column& column, Report& report) {
  const data::CsvSpreadSheet& sheet = SheetOf(rule.table);
  // Filtering comes first, so the chosen records count as neighbours. `down` reads other columns
  // from the same records, which keeps positions in step.
  std::vector<Record> records;
  for (const Record& record : sheet.Records())
    if (rule.filter.Takes(rule.table, record)) records.push_back(record);
  const auto complain = [&](const Report::Place& place, std::string_view fault) {
    report.Error(place, fmt::format("{} {}: {}", column.Name, fault, rule.reason));
  };

  const std::string_view type = column.Type->word;
  if (!type.ends_with("[]") && !type.ends_with("{}")) {
    const auto down = [&](std::string_view name) {
      std::vector<Item> items;
      for (const Record& record : records) items.push_back(CellOf(rule.table, record, name));
      return items;
    };
    // Row 1 is the place for complaints that belong to no single value, as when Reaches gets an
    // empty series because the filter took no record.
    return rule.check({down(column.Name), {sheet.CsvFileName, 1, column.Index + 1}, down, complain});
  }
  for (const Record& record : records) {
    const auto list = [&](std::string_view name) { return ItemsOf(sheet, record, sheet.GetHeaderRecord(name)); };
    if (!type.ends_with("[][]")) {
      rule.check({list(column.Name), CellOf(rule.table, record, column.Name).place, list, complain});
      continue;
    }
    // Each inner list is a series of its own, whose items share the place of the outer item. An
    // outer list without items makes no series, so not even Reaches complains.
    for (const Item& row : list(column.Name)) {
      std::vector<Item> items;
      for (const std::string_view part : data::SplitCell(row.text)) items.push_back({row.place, part});
      rule.check({items, row.place, list, complain});
    }
  }
}

}  // namespace

Check Above(double bound) {
  return Each([=](const Item& item) { return NumberOf(item) > bound; }, fmt::format("above {}", bound));
}

Check AtLeast(double least) {
  return Each([=](const Item& item) { return NumberOf(item) >= least; }, fmt::format("at least {}", least));
}

Check Between(double least, double most) {
  return Each([=](const Item& item) { return least <= NumberOf(item) && NumberOf(item) <= most; },
              fmt::format("from {} to {}", least, most));
}

// Equal values part these two: 5 beside 5 passes NotAbove but fails Below.
Check NotAbove(std::string_view otherColumn) { return Beside(otherColumn, std::less_equal(), "above"); }
Check Below(std::string_view otherColumn) { return Beside(otherColumn, std::less(), "not below"); }

Check OneOf(std::string words, std::string unlisted) {
  const auto fits = [all = words + unlisted](const Item& item) {
    return std::ranges::any_of(engine::Split(all, " "), [&](std::string_view word) { return Fits(item.text, word); });
  };
  return Each(fits, fmt::format("one of {}", words));
}

Check KeyOf(std::string_view tables, Filter filter) { return Key(tables, filter, {}); }
Check KeyOrNoneOf(std::string_view tables, Filter filter) { return Key(tables, filter, {"None", "0", ""}); }

Check Reaches(int count) {
  return [=](const Series& series) {
    if (std::ssize(series.items) < count)
      series.Complain(series.start, fmt::format("has {} values, but needs {}", series.items.size(), count));
  };
}

Check Rises() { return EachAfterTheLast(std::less(), "rise"); }
Check NeverFalls() { return EachAfterTheLast(std::less_equal(), "not fall"); }

Check CountsFrom(int first) {
  return [=](const Series& series) {
    for (int due = first; const Item& item : series.items) {
      // Stops at the first wrong value, or one gap would be reported again for what follows: from
      // 1, the values 1 2 4 5 give only "is 4, but must be 3".
      if (NumberOf(item) != due)
        return series.Complain(item.place, fmt::format("is {}, but must be {}", Shown(item), due));
      ++due;
    }
  };
}

Check Weights() {
  return [](const Series& series) {
    AtLeast(0)(series);
    // This holds for an empty series too, which is therefore a breach.
    if (std::ranges::none_of(series.items, [](const Item& item) { return NumberOf(item) > 0; }))
      series.Complain(series.start, "has no weight above 0");
  };
}

Check Bands(std::string_view endColumn, int first, int last) {
  return [=](const Series& series) {
    NotAbove(endColumn)(series);
    const std::vector<Item> ends = series.Beside(endColumn);
    // The number at which the next band must begin. From 1 to 10, the bands 1-3, 4-6 and 8-9 give
    // two complaints: 8 must be 7, and 10 has no band. As it follows the actual ends, a gap
    // doesn't upset the bands after it.
    double due = first;
    for (size_t i = 0; i < std::min(series.items.size(), ends.size()); ++i) {
      const Item& start = series.items[i];
      if (NumberOf(start) != due) series.Complain(start.place, fmt::format("is {}, but must be {}", Shown(start), due));
      due = NumberOf(ends[i]) + 1;
    }
    if (due <= last)
      series.Complain(ends.empty() ? series.start : ends.back().place, fmt::format("has no band for {}", due));
  };
}

Check EverySecond(Check check) {
  return [=](const Series& series) {
    Series half = series;
    half.items.clear();
    for (size_t i = 0; i < series.items.size(); i += 2) half.items.push_back(series.items[i]);
    check(half);
  };
}

Check TheLast(Check check) {
  return [=](Series series) {
    // An empty series goes on as it is, and the inner check decides whether that is a breach.
    if (!series.items.empty()) series.items = {series.items.back()};
    check(series);
  };
}

void Apply(const Rule& rule, Report& report) {
  // All patterns are resolved before the first column is checked, so an unknown name throws before
  // this rule reports anything.
  for (const Column& column : ColumnsOf(rule)) ApplyToColumn(rule, column, report);
}
