/*
 * Turns the sheet of a dialogue into its lines. Read loads the text and hands it to Parse with the
 * player's language, and Parse has ReadLine build and check one DialogData for each record. A
 * fault is thrown as an exception, so the caller gets the whole dialogue or none of it.
 */
#include "tutorial/dialogue/dialog_data.h"

#include "core/utils.h"
#include "data/csv_value_converter.h"
#include "data/tables/DialogActor.h"
#include "engine/base/resources.h"

namespace tutorial {
namespace {

using data::CsvValueConverter;

// Indexed by the language's number; one beyond these three gets empty text instead of an error.
constexpr const char* TextColumns[] = {"Text", "Text_CNT", "Text_EN"};  // by language

engine::Colour BackgroundTint(const std::string& name) {
  if (name.empty()) return {};
  if (name == "Gray") return DialogGrey;
  throw std::runtime_error("Can not pase color " + name);
}

DialogData ReadLine(const data::CsvSpreadSheet& sheet, int index, data::Language::Type language) {
  const auto cell = [&](std::string_view column) { return CsvValueConverter::ReadValueString(sheet, index, column); };
  DialogData line{
      .Actor = CsvValueConverter::ReadValueCsvRecordId(sheet, index, "Actor"),
      .Text = size_t(language) < std::size(TextColumns) ? cell(TextColumns[language]) : "",
      .Background = cell("Background"),
      .Position = CsvValueConverter::ReadValueInt(sheet, index, "Position"),
      .Emotion = cell("Emotion"),
      .PlayTween = core::Utils::ParseEnum(cell("PlayTween"), EDialogTween::None),
      .BackgroundColor = BackgroundTint(cell("BackgroundColor")),
      .Speech = CsvValueConverter::ReadValueCsvRecordId(sheet, index, "Speech"),
      .CameraTween = core::Utils::ParseEnum(cell("CameraTween"), EDialogCameraTween::None),
      .ScreenTween = core::Utils::ParseEnum(cell("ScreenTween"), EDialogScreenTween::None),
  };
  if (!data::DialogActorCsvData::Data.contains(line.Actor))
    throw std::runtime_error(fmt::format("line {} has no known speaker", index));
  // With four slots, 0 to 3 pass and 4 throws. A negative one passes too, because it has a meaning
  // of its own.
  if (line.Position >= DialogSlots) throw std::runtime_error(fmt::format("line {} names no slot", index));
  return line;
}

}  // namespace

std::vector<DialogData> DialogData::Parse(std::string_view text, data::Language::Type language) {
  // Trimming first lets a header that ends in a line break still count as a sheet without lines.
  if (engine::Trim(text).find_first_of("\r\n") == text.npos) return {};  // the header alone
  const data::CsvSpreadSheet sheet(text);
  std::vector<DialogData> lines;
  for (int index = 0; index < std::ssize(sheet.Records()); ++index) lines.push_back(ReadLine(sheet, index, language));
  return lines;
}

std::vector<DialogData> DialogData::Read(const std::string& fileName) try {
  const auto text = engine::Resources::Text("Dialog/" + fileName);
  if (!text) throw std::runtime_error("there is no such file");
  return Parse(*text, data::LocalizationMgr::CurrentLanguage());
} catch (const std::exception& error) {
  throw std::runtime_error(fmt::format("Dialog/{}: {}", fileName, error.what()));
}

}  // namespace tutorial
