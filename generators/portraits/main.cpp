// portraits RESOURCES OUT: paints everybody whom the sheets name, from the figures that also fight. Pictures go into
// the folders that the sheets mean, icons among the sprites. It also writes the templates that show each figure.
#include <fmt/format.h>

#include <cstdio>
#include <deque>
#include <future>
#include <map>
#include <set>

#include "data/csv/csv_reader.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "studio.h"

namespace {

using engine::Colour;
namespace fs = std::filesystem;

// One kind of picture for each row of a sheet. Sprites have two pixels to a unit.
struct Kind {
  const char *sheet, *model, *name;  // the columns that name the figure and the picture
  const char* file;                  // below OUT; {} is the picture's name, {1} the figure's
  View view;
  int smaller = 1;  // how many times smaller than the studio's picture
  enum { Bare, Outlined, Plate, Face } finish = Bare;
  enum { OfRow, Ours, Enemys } colours = OfRow;
};
constexpr Kind Kinds[] = {
    {"Heroes", "Prefab3d", "UISpritePoseName", "Portrait/{}", View::Whole},
    {"Heroes", "Prefab3d", "UISpriteFaceName", "Sprites/Portraits/{}", View::Whole, 1, Kind::Face},
    {"Heroes", "Prefab3d", "UISpriteCutinName", "HeroCutIn/{}", View::Blow},
    {"Heroes", "Prefab3d", "UISpriteIconName", "Sprites/Portraits/{}", View::Head, 4, Kind::Plate},
    {"Heroes", "Prefab3d", "UISpriteIconName", "Sprites/Portraits/{}_L", View::Head, 2, Kind::Plate},
    {"Heroes", "Prefab3d", "UISpriteIconLargeName", "Sprites/Portraits/{}", View::Head, 2, Kind::Plate},
    {"DialogActor", "Portrait", "Portrait", "Portrait/{}", View::Speaker},
    {"DialogActor", "Portrait", "Portrait", "Sprites/Portraits/{}_Normal", View::Speaker, 1, Kind::Face},
    // The same people give quests and keep shops.
    {"DialogActor", "Portrait", "Portrait", "Portrait/{1}", View::Whole, 1, Kind::Bare, Kind::Ours},
    {"DialogActor", "Portrait", "Portrait", "Sprites/Portraits/{1}_Normal", View::Whole, 1, Kind::Face, Kind::Ours},
    {"TutorialText", "CharacterSprite", "CharacterSprite", "Sprites/Portraits/{}", View::Whole},
    {"Characters", "Prefab3dName", "UISpritePose", "Sprites/Portraits/{}", View::Whole, 4, Kind::Outlined},
    {"Characters", "Prefab3dName", "UISpritePose", "Sprites/Portraits/{}_L", View::Whole, 2, Kind::Outlined},
    {"Characters", "Prefab3dName", "UISpritePose", "Sprites/Portraits/{}_Foe", View::Whole, 2, Kind::Outlined,
     Kind::Enemys},
    {"BossType", "PrefabName", "UISpritePose", "Sprites/Portraits/{}", View::Whole, 4, Kind::Outlined},
    {"BossType", "PrefabName", "UISpriteBattleIcon", "Sprites/Portraits/{}", View::Head, 4, Kind::Plate},
};

// Templates that hold a figure and nothing else. Sheets and battles count two units for one of a figure's file.
struct Stand {
  const char *sheet, *model, *file;
};
constexpr Stand Stands[] = {{"Heroes", "Prefab3d", "Prefab/Heroes/Model/{}.json"},
                            {"Characters", "Prefab3dName", "Prefab/Characters/Model/{}.json"}};
constexpr const char* StandTemplate = R"({{
  "scale": 2,
  "components": [
    {{ "type": "Model", "model": "{}", "clip": "Idle" }},
    {{ "type": "BoxCollider", "centre": [0, {:.2f}, 0], "size": [{:.2f}, {:.2f}, {:.2f}] }} ]
}}
)";

// The templates with which battles show a fighter: his figure, in one of the families of Prefab/Figures/.
struct Fighter {
  const char *sheet, *model, *file, *family;
};
constexpr Fighter Fighters[] = {{"Heroes", "Prefab3d", "Prefab/Heroes/{}.json", "Hero"},
                                {"Characters", "Prefab3dName", "Prefab/Characters/{}.json", "Troop"},
                                {"BossType", "PrefabName", "Prefab/Characters/{}.json", "Boss"},
                                {"Towers", "PrefabName", "Prefab/Towers/{}.json", "Tower"}};
// Records whose key begins like this belong to another family.
constexpr std::pair<std::string_view, const char*> OwnFamilies[] = {
    {"CHARA_3D_", "Monster"},      {"CHARA_ILLUSION_", "Monster"}, {"CHARA_STEAM_TANK", "Monster"},
    {"CHARA_BALLISTA", "Monster"}, {"BOSS_TYPE_DRAGON", "Dragon"}, {"BOSS_TYPE_ASTAROTH", "Astaroth"},
    {"TOWER_CANNON", "Cannon"}};
constexpr const char* FighterTemplate = R"({{ "use": "@Figures/{}", "model": "{}" }}
)";

struct Sheet {
  explicit Sheet(const fs::path& file) {
    const auto text = engine::Files::Read(file);
    if (!text) throw std::runtime_error(file.string() + " cannot be read");
    reader.ReadFromString(*text);
  }
  // Empty when the sheet has no such column.
  std::string Cell(int row, std::string_view column) const {
    const std::vector<std::string>&header = reader.ReadLine(0), &cells = reader.ReadLine(row);
    for (size_t i = 0; i < std::min(header.size(), cells.size()); ++i)
      if (std::string_view(header[i]).substr(0, header[i].find(':')) == column) return cells[i];
    return {};
  }
  data::CsvReader reader;
};

struct Side {
  const char* palette;
  Colour ground, trim;
};
bool IsFoe(const Sheet& sheet, int row) {
  if (!sheet.Cell(row, "Rank").empty()) return sheet.Cell(row, "_VALUE").starts_with('3');
  return sheet.Cell(row, "DialogSkinColor") == "Blue" || !sheet.Cell(row, "Weakness").empty();
}
Side SideOf(const Sheet& sheet, int row, const Kind& kind) {
  const bool isFoe = kind.colours == Kind::OfRow ? IsFoe(sheet, row) : kind.colours == Kind::Enemys;
  const std::string rank = sheet.Cell(row, "Rank");
  const char* palette = isFoe ? "enemy" : "player";
  if (rank.empty()) return {palette, *Colour::Parse("#B5443A"), engine::Palette(palette).at("trim")};
  const Colour colour = *Colour::Parse(rank == "A" ? "#4A90D9" : rank == "S" ? "#A063C9" : "#E9963A");
  return {palette, colour, colour};
}

void Finish(Picture picture, const Kind& kind, Colour ground, std::pair<engine::Vec2, engine::Vec2> face,
            const fs::path& file) {
  AddRimLight(picture);
  if (kind.finish == Kind::Face) KeepEllipse(picture, face.first, face.second);
  if (kind.smaller > 1) picture = Shrunk(picture, kind.smaller);
  if (kind.finish == Kind::Outlined || kind.finish == Kind::Plate) AddOutline(picture, 0.01f);
  if (kind.finish == Kind::Plate) PutOnPlate(picture, ground);
  Save(picture, file);
}

class Painter {
 public:
  explicit Painter(fs::path out) : mOut(std::move(out)) {}

  void PaintSheet(const std::string& name, const fs::path& folder) try {
    const Sheet sheet(folder / (name + ".csv"));
    for (int row = 1; row < sheet.reader.Height(); ++row) {
      mSeated.clear();
      for (const Kind& kind : Kinds)
        if (name == kind.sheet) Paint(sheet, row, kind);
      for (const Stand& stand : Stands)
        if (name == stand.sheet) Write(sheet.Cell(row, stand.model), stand);
      for (const Fighter& fighter : Fighters)
        if (name == fighter.sheet) Write(sheet, row, fighter);
    }
  } catch (const std::exception& error) {
    throw std::runtime_error(name + ".csv: " + error.what());
  }
  // Waits for the last pictures, and removes those that no sheet names any more.
  void End() {
    while (!mAtWork.empty()) Wait();
    for (const char* folder : {"Portrait", "HeroCutIn", "Sprites/Portraits"})
      for (const fs::path& file : fs::directory_iterator(mOut / folder))
        if (file.extension() == ".png" && !mFiles.contains(file)) fs::remove(file);
  }

 private:
  void Paint(const Sheet& sheet, int row, const Kind& kind) {
    // What follows an underscore tells apart the pictures of one figure.
    const std::string cell = sheet.Cell(row, kind.model), model = cell.substr(0, cell.find('_'));
    const std::string name = sheet.Cell(row, kind.name);
    const fs::path file = mOut / (fmt::format(fmt::runtime(kind.file), name, model) + ".png");
    if (model.empty() || name.empty() || !mFiles.insert(file).second) return;
    Side side = SideOf(sheet, row, kind);
    if (!sheet.Cell(row, "Rank").empty())
      mRankColours[model] = side.trim;
    else if (const auto hero = mRankColours.find(model); hero != mRankColours.end())
      side.trim = hero->second;
    const std::string sitter = model + side.palette;
    if (mSeated != sitter) mStudio.Seat(model, side.palette, side.trim);
    if (mSeated != sitter || mView != kind.view) mPicture = mStudio.Paint(kind.view);
    mSeated = sitter;
    mView = kind.view;
    if (mAtWork.size() > std::thread::hardware_concurrency()) Wait();
    mAtWork.push_back(std::async(std::launch::async, Finish, mPicture, kind, side.ground, mStudio.Face(), file));
  }
  void Write(const std::string& model, const Stand& stand) {
    if (model.empty()) return;
    const auto figure = engine::ModelData::Load(model);
    const float height = figure->height, width = std::max(1.2f, figure->shadow * 1.6f);
    WriteTemplate(stand.file, model, fmt::format(StandTemplate, model, height / 2, width, height, width));
  }
  void Write(const Sheet& sheet, int row, const Fighter& fighter) {
    const std::string name = sheet.Cell(row, "PrefabName");
    if (name.empty()) return;
    const char* family = fighter.family;
    for (const auto& [key, own] : OwnFamilies)
      if (sheet.Cell(row, "_ID").starts_with(key)) family = own;
    WriteTemplate(fighter.file, name, fmt::format(FighterTemplate, family, sheet.Cell(row, fighter.model)));
  }
  void WriteTemplate(const char* pattern, const std::string& name, const std::string& text) {
    const fs::path file = mOut / fmt::format(fmt::runtime(pattern), name);
    if (!engine::Files::WriteWhole(file, text)) throw std::runtime_error(file.string() + " cannot be written");
  }
  void Wait() {
    mAtWork.front().get();
    mAtWork.pop_front();
  }

  fs::path mOut;
  Studio mStudio;
  std::map<std::string, Colour> mRankColours;  // of the heroes, who wear them in other sheets' pictures too
  std::string mSeated;                         // the figure and its palette
  View mView{};
  Picture mPicture{0};  // of that figure, in that view
  std::set<fs::path> mFiles;
  std::deque<std::future<void>> mAtWork;
};

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: portraits RESOURCES OUT");
  const fs::path resources = arguments[1];
  engine::Resources::Roots() = {resources};
  Painter painter(arguments[2]);
  for (const char* sheet : {"Heroes", "DialogActor", "TutorialText", "Characters", "BossType", "Towers"})
    painter.PaintSheet(sheet, resources / "CSV");
  painter.End();
} catch (const std::exception& error) {
  std::fprintf(stderr, "portraits: %s\n", error.what());
  return 1;
}
