/*
 * Checks the game's texts in three languages, fills in missing traditional Chinese, and writes one
 * binary table for each language. CheckCallers holds the English placeholders against the calls in
 * the C++ sources and can run alone. CompleteTexts stores converted texts in the vector it is
 * given and passes every text to CheckText, so it must run before PackTexts, which writes what the
 * vector then holds. Faults only go to the Report; it is up to the caller to pack nothing when
 * there are any.
 */
#include "texts.h"

#include <opencc/opencc.h>

#include <boost/algorithm/string/replace.hpp>
#include <set>

#include "data/binary_form.h"
#include "data/tables/Localization.h"
#include "names.h"

namespace {

// Ties the name used in the output file to the member of TextSource and to the column of the
// sheet, so that one loop can serve all languages.
struct Language {
  const char* name;
  std::string TextSource::* text;
  int column;  // in the source, from 1
};
// English must stay first: CheckText measures the others by the first language, and CheckCallers
// reports at the column of Languages[0].
constexpr Language Languages[] = {{"EN", &TextSource::en, 3}, {"CN", &TextSource::cn, 4}, {"CNT", &TextSource::cnt, 5}};

// Where the converter takes the wrong one of two traditional forms, or keeps a word or sign of the mainland.
constexpr std::pair<const char*, const char*> Corrections[] = {{"鍾", "鐘"},
                                                               {"揹", "背"},
                                                               {"補籤", "補簽"},
                                                               {"補不了籤", "補不了簽"},
                                                               {"籤條約", "簽條約"},
                                                               {"籤的是", "簽的是"},
                                                               {"紮腳", "扎腳"},
                                                               {"卷地毯", "捲地毯"},
                                                               {"面包", "麵包"},
                                                               {"喂胖", "餵胖"},
                                                               {"沒有迴音", "沒有回音"},
                                                               {"回旋", "迴旋"},
                                                               {"爹孃", "爹娘"},
                                                               {"伕", "夫"},
                                                               {"唸", "念"},
                                                               {"溼", "濕"},
                                                               {"粘", "黏"},
                                                               {"眯著", "瞇著"},
                                                               {"一杆矛", "一桿矛"},
                                                               {"紙折", "紙摺"},
                                                               {"圖一折", "圖一摺"},
                                                               {"幸運扣", "幸運釦"},
                                                               {"賬", "帳"},
                                                               {"巖", "岩"},
                                                               {"纖道", "縴道"},
                                                               {"璃衝上", "璃沖上"},
                                                               {"江裡衝上", "江裡沖上"},
                                                               {"水衝出", "水沖出"},
                                                               {"制繩", "製繩"},
                                                               {"公會里", "公會裡"},
                                                               {"關卡里", "關卡裡"},
                                                               {"帳本里", "帳本裡"},
                                                               {"站著只", "站著隻"},
                                                               {"多半隻", "多半只"},
                                                               {"菸囪", "煙囪"},
                                                               {"犯困", "犯睏"},
                                                               {"喜歡它", "喜歡牠"},
                                                               {"它盯著", "牠盯著"},
                                                               {"它們在等", "牠們在等"},
                                                               {"數它脾氣", "數牠脾氣"},
                                                               {"小熊，它", "小熊，牠"},
                                                               {"剪它", "剪牠"},
                                                               {"它把剪毛匠", "牠把剪毛匠"},
                                                               {"它們叼走", "牠們叼走"},
                                                               {"放它們進來，可它們不擦", "放牠們進來，可牠們不擦"},
                                                               {"把它們送回", "把牠們送回"},
                                                               {"它們有四十", "牠們有四十"},
                                                               {"它其實只想", "牠其實只想"},
                                                               {"它是你的忠實", "牠是你的忠實"},
                                                               {"你贏了它", "你贏了牠"},
                                                               {"它不交房租", "牠不交房租"},
                                                               {"它在沼澤上", "牠在沼澤上"},
                                                               {"讓它看看架", "讓牠看看架"},
                                                               {"它在我船", "牠在我船"},
                                                               {"它累了", "牠累了"},
                                                               {"認識它", "認識牠"},
                                                               {"惹它們", "惹牠們"},
                                                               {"數據文件夾", "資料夾"},
                                                               {"手克步", "手剋步"},
                                                               {"兵克騎", "兵剋騎"},
                                                               {"兵克射", "兵剋射"},
                                                               {"網絡", "網路"},
                                                               {"重新連接", "重新連線"},
                                                               {"實時", "即時"},
                                                               {"退出登錄", "登出"},
                                                               {"登錄", "登入"},
                                                               {"設置", "設定"},
                                                               {"充值", "儲值"},
                                                               {"首充", "首儲"},
                                                               {"再充", "再儲"},
                                                               {"信息", "資訊"},
                                                               {"保存", "儲存"},
                                                               {"文件", "檔案"},
                                                               {"文本", "文字"},
                                                               {"設備", "裝置"},
                                                               {"區服", "伺服器"},
                                                               {"土豆", "馬鈴薯"},
                                                               {"奶酪", "乳酪"},
                                                               {"黃油", "奶油"},
                                                               {"甩賣", "拍賣"},
                                                               {"封停", "停權"},
                                                               {"保修", "保固"},
                                                               {"誠招", "誠徵"},
                                                               {"招聘", "徵求"},
                                                               {"菜譜", "食譜"},
                                                               {"查找", "搜尋"},
                                                               {"批量", "批次"},
                                                               {"早上好", "早安"},
                                                               {"上新", "換新"},
                                                               {"利落", "俐落"},
                                                               {"當前", "目前"},
                                                               {"售罄", "售完"},
                                                               {"發送", "傳送"},
                                                               {"推送", "推播"},
                                                               {"夜宵", "宵夜"},
                                                               {"倒黴", "倒楣"},
                                                               {"扎籬笆", "紮籬笆"},
                                                               {"“", "「"},
                                                               {"”", "」"}};

// The numbers that stand in braces: {0}, {1}. Doubled braces are text. None when a brace has no partner or number.
std::optional<std::set<int>> Placeholders(std::string_view text) {
  // Being a set, it lets a translation repeat numbers or change their order: "{1}: {0}" equals
  // "{0} {1}". An empty set means a text without placeholders, which differs from no result at
  // all.
  std::set<int> numbers;
  for (std::size_t i = 0; (i = text.find_first_of("{}", i)) != text.npos;) {
    // Doubled braces are taken first and in pairs: in "{{0}}" both pairs are skipped, and the 0
    // between them is plain text.
    if (i + 1 < text.size() && text[i + 1] == text[i]) {
      i += 2;
      continue;
    }
    // In "{12:D2}", `digits` is 3, where the colon stands, and `end` is 6. The number is thus
    // "12", and the search goes on at 7.
    std::size_t end = text.find('}', i), digits = text.find_first_not_of("0123456789", i + 1);
    // Refuses a lone "}", a "{" that nothing closes, "{}" and "{0x}". The test for npos must come
    // before text[digits]: once a "}" is known to follow, `digits` cannot lie beyond it.
    if (text[i] == '}' || end == text.npos || digits == i + 1 || (digits != end && text[digits] != ':')) return {};
    numbers.insert(std::stoi(std::string(text.substr(i + 1, digits - i - 1))));
    i = end + 1;
  }
  return numbers;
}

// Whether a placeholder holds more than its number, like {0:D2}. The braces must be well formed.
bool HasFormat(std::string_view text) {
  // Two steps on from each "{" take a doubled brace as a whole. In "{0:D2}" the colon comes before
  // the "}", so there is a format; in "{0}: " the brace comes first, and the colon is plain text.
  // Well-formed braces guarantee that text[i + 1] and the position found exist.
  for (std::size_t i = 0; (i = text.find('{', i)) != text.npos; i += 2) {
    if (text[i + 1] != '{' && text[text.find_first_of(":}", i)] == ':') return true;
  }
  return false;
}

// The arguments of a call; `code` starts behind its bracket.
std::vector<std::string_view> ArgumentsOf(std::string_view code) {
  // The parts point into `code` and keep their blanks: `key, Max(a, b), n)` gives "key", " Max(a,
  // b)" and " n". Empty brackets give one empty argument.
  std::vector<std::string_view> arguments;
  int depth = 0;
  bool quoted = false;
  std::size_t begin = 0;
  for (std::size_t i = 0; i < code.size(); ++i) {
    const char c = code[i];
    if (c == '"') quoted = !quoted;
    // Skips the character behind a backslash, so that an escaped quote does not end the string.
    if (c == '\\') ++i;
    if (quoted) continue;
    const bool closes = c == ')' || c == '}' || c == ']';
    // Only at depth 0 does a comma part arguments and a closing bracket end the call. As the loop
    // stops there, the depth never falls below 0.
    if (depth == 0 && (closes || c == ',')) {
      arguments.push_back(code.substr(begin, i - begin));
      if (closes) break;
      begin = i + 1;
    }
    depth += c == '(' || c == '{' || c == '[';
    depth -= closes;
  }
  return arguments;
}

// The functions that fill in a text. Their first argument is the text's key, perhaps as a choice of two; the values
// follow.
constexpr std::string_view Callers[] = {"Loc::Str(", "Localize("};

}  // namespace

void CheckText(std::string_view key, const std::vector<Item>& languages, Report& report) {
  // There must be at least one language, and the first must be English. If its braces are
  // malformed, that alone is reported, and the other languages are not compared with it.
  const auto english = Placeholders(languages[0].text);
  for (const auto& [place, text] : languages) {
    const auto fail = [&](std::string_view fault) { report.Error(place, fmt::format("{}: {}", key, fault)); };
    const auto numbers = Placeholders(text);
    CheckNames(place, text, report);
    // Apart from former names, a text gets only the first fault that applies. HasFormat must come
    // after the test of `numbers`, as it relies on well-formed braces.
    if (text.empty()) {
      fail("the text is missing in this language");
    } else if (text.find(';') != text.npos) {
      fail("write another sign than \";\": LibreOffice parts the cell there");
    } else if (!numbers) {
      fail("a brace without partner or number; braces that show are doubled");
    } else if (HasFormat(text)) {
      fail("a placeholder with a format, which Loc::Str does not apply; let the caller format the value");
    } else if (english && numbers != english) {
      fail("the placeholders are not those of the English text");
    }
  }
}

void CompleteTexts(std::vector<TextSource>& texts, Report& report) {
  opencc::SimpleConverter toTraditional("s2tw");
  for (TextSource& text : texts) {
    // A text that has its own traditional form keeps it, without any of the corrections.
    if (text.cnt.empty()) {
      text.cnt = toTraditional.Convert(text.cn);
      // Each correction works on the result of those before it, so their order counts. "退出登錄"
      // becomes "登出" only because its row stands before that of "登錄", which would make it "退出登入".
      // And "賬本里" first becomes "帳本里", which a later row turns into "帳本裡".
      for (auto [wrong, right] : Corrections) boost::replace_all(text.cnt, wrong, right);
    }
    std::vector<Item> languages;
    for (const Language& language : Languages)
      languages.push_back({{text.file, text.row, language.column}, text.*language.text});
    CheckText(text.key, languages, report);
  }
}

void CheckCallers(const std::vector<TextSource>& texts, const std::filesystem::path& sources, Report& report) {
  std::map<std::string_view, const TextSource*> byKey;
  for (const TextSource& text : texts) byKey[text.key] = &text;

  // A call with three arguments passes two values, which fill {0} and {1}; a {2} is reported at
  // the English cell of the text. Values to spare are no error. Malformed English braces count as
  // no placeholders here and are left to CheckText.
  const auto check = [&](const TextSource& text, int values, std::string_view place) {
    for (const int number : Placeholders(text.en).value_or(std::set<int>()))
      if (number >= values)
        report.Error({text.file, text.row, Languages[0].column},
                     fmt::format("{}: {{{}}} gets no value in {}", text.key, number, place));
  };
  int most = 0;
  const auto checkCall = [&](const std::vector<std::string_view>& arguments, const std::string& file) {
    const int values = static_cast<int>(arguments.size()) - 1;
    most = std::max(most, values);
    // Splitting the first argument finds every key in it: `isNew ? ERId::LOC_A : ERId::LOC_B`
    // yields LOC_A and LOC_B, and both must get by with the same values. Words that are no key are
    // passed over.
    for (const std::string_view word : engine::Split(arguments.at(0), " \n:?()"))
      if (const auto text = byKey.find(word); text != byKey.end()) check(*text->second, values, file);
  };
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
    const std::string content = ReadSourceFile(entry.path());
    for (const std::string_view caller : Callers) {
      std::string_view code = content;
      for (std::size_t found; (found = code.find(caller)) != code.npos;) {
        // Cuts the code off just behind the bracket, where ArgumentsOf has to begin. The arguments
        // stay in the rest, so the next search also finds a call inside this one.
        code.remove_prefix(found + caller.size());
        // There are no arguments when the file ends before a comma or closing bracket, and
        // checkCall needs the first one.
        if (const auto arguments = ArgumentsOf(code); !arguments.empty()) checkCall(arguments, entry.path().string());
      }
    }
  }
  // A key that reaches its call through a variable is not seen there, so every text is also held
  // against the call with the most values. That number is final only after all sources are read.
  // Without any call it stays 0, and each placeholder is an error.
  for (const TextSource& text : texts) check(text, most, "any call");
}

void PackTexts(const std::vector<TextSource>& texts, const std::filesystem::path& folder) {
  for (const Language& language : Languages) {
    // Every text is written to each table under the same id, so the tables differ only in
    // language. CheckText has refused empty texts, so after a report without errors none of them
    // has a gap.
    data::TableSaver out(data::LocalizationInfo, texts.size());
    for (const TextSource& text : texts) {
      data::LocalizationRecord record{text.id, text.id, text.*language.text};
      out.Write(text.id, &record);
    }
    out.Save(folder / fmt::format("Localization_{}.bytes", language.name));
  }
}
