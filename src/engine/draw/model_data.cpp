/*
 * Builds a ModelData from the JSON of a figure in two stages. Lay first merges a file with the
 * models, parts and clips that it uses into one plain object, matching them by name. ModelReader
 * then walks that object and fills the bones, pieces and clips, with parts before clips because
 * tracks are resolved to bone indices. Both stages report trouble by throwing, and Read adds the
 * model's name and the place reached. Load keeps each result for the rest of the program, while
 * Parse builds a new one at every call.
 */
#include "engine/draw/model_data.h"

#include <boost/describe.hpp>
#include <boost/mp11/algorithm.hpp>
#include <nlohmann/json.hpp>

#include "engine/base/resources.h"
#include "engine/scene/ease.h"

namespace engine {

using Json = nlohmann::json;

// One number stands for all three, so "scale": 2 gives (2, 2, 2).
static Vec3 ReadVector(const Json& json, std::string_view name, Vec3 otherwise) {
  const auto found = json.find(name);
  if (found == json.end()) return otherwise;
  if (found->is_number()) return Vec3(found->get<float>());
  if (found->size() != 3) throw std::runtime_error(fmt::format("\"{}\" has no three numbers", name));
  return {(*found)[0].get<float>(), (*found)[1].get<float>(), (*found)[2].get<float>()};
}

// The part as it looks on the other side, with left and right exchanged.
static Json Mirrored(Json part) {
  // The mirror plane is x = 0: places change sign in x, while turns about y and z reverse and
  // those about x stay. So a turn of [10, 20, 30] becomes [10, -20, -30].
  const auto reverse = [&part](const char* name, std::initializer_list<int> which) {
    if (part.contains(name) && part[name].is_array())
      for (const int i : which) part[name].at(size_t(i)) = -part[name].at(size_t(i)).get<float>();
  };
  reverse("at", {0});
  reverse("shift", {0});
  reverse("turn", {1, 2});
  if (part.contains("bend")) part["bend"] = -part["bend"].get<float>();
  // Keeps names unique, since the reader refuses a second bone of the same name: "arm" gives
  // "arm2".
  if (part.contains("name")) part["name"] = part["name"].get<std::string>() + "2";
  if (part.contains("parts"))
    for (Json& child : part["parts"]) child = Mirrored(child);
  return part;
}

// Compares with the enumerators' own names, so the spelling in a file must match exactly, capitals
// included.
static Ease ReadEase(const std::string& name) {
  std::optional<Ease> ease;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Ease>>([&](auto one) {
    if (name == one.name) ease = one.value;
  });
  return ease ? *ease : throw std::runtime_error("no ease \"" + name + "\"");
}

namespace {

class ModelReader {
 public:
  explicit ModelReader(ModelData& data) : mData(data) {}

  void Read(const Json& json) {
    mData.height = json.value("height", 2.0f);
    mData.shadow = json.value("shadow", 0.0f);
    // Kept in variables because items() only refers to the object it walks, which must outlive the
    // loop.
    const Json colours = json.value("colours", Json::object()), clips = json.value("clips", Json::object());
    for (const auto& [name, text] : colours.items()) mData.colours[name] = ReadColour(text);
    AddParts(json, -1, Mat4(1));
    for (const auto& [name, clip] : clips.items()) {
      mPlace = "clip " + name;
      AddClip(mData.clips[name], clip);
    }
  }
  const std::string& Place() const { return mPlace; }  // what was read last

 private:
  static Colour ReadColour(const std::string& text) {
    const auto colour = Colour::Parse(text);
    return colour ? *colour : throw std::runtime_error("\"" + text + "\" is no colour");
  }

  // A named part becomes a bone; an unnamed one is only folded into `fixed`. An unnamed part at
  // [0, 1, 0] around a named "arm" thus leaves the shift by 1 in the arm's `fixed`, and the arm's
  // own pose in `rest`.
  void AddPart(const Json& part, int bone, Mat4 fixed) {
    const std::string name = part.value("name", "");
    if (!name.empty()) mPlace = "part " + name;
    const Pose pose{ReadVector(part, "at", Vec3(0)), FromEuler(ReadVector(part, "turn", Vec3(0))),
                    ReadVector(part, "scale", Vec3(1))};
    if (name.empty()) {
      fixed = fixed * Placed(pose.at, pose.turn, pose.scale);
    } else {
      if (mData.FindBone(name) >= 0) throw std::runtime_error("its name is taken");
      // Added before its children are read, so a parent's index is always lower than theirs.
      mData.bones.push_back({name, bone, fixed, pose});
      bone = int(mData.bones.size()) - 1;
      // What follows is relative to the new bone, whose own pose is kept apart so that clips can
      // change it.
      fixed = Mat4(1);
    }
    AddPiece(part, bone, fixed);
    AddParts(part, bone, fixed);
  }

  void AddParts(const Json& above, int bone, const Mat4& fixed) {
    for (const Json& part : above.value("parts", Json::array())) {
      AddPart(part, bone, fixed);
      // The twin gets the same bone and `fixed`, so it is mirrored within the space of its parent.
      // Its copied "twin" entry starts no further copy, as only this loop looks at it.
      if (part.value("twin", false)) AddPart(Mirrored(part), bone, fixed);
    }
  }

  void AddPiece(const Json& part, int bone, const Mat4& fixed) {
    const std::string solid = part.value("solid", part.contains("size") ? "box" : "none");
    if (solid == "none") return;
    if (solid != "box" && solid != "round") throw std::runtime_error("no solid \"" + solid + "\"");
    ModelData::Piece piece;
    SolidInstance& look = piece.look;
    look.halfSize = ReadVector(part, "size", Vec3(1)) / 2.0f;
    // A size of [0.2, 0.6, 0.2] has a smallest half of 0.1, so the radius is 0.03 by default and a
    // "round" of 0.5 is cut to 0.1.
    const float smallest = std::min({look.halfSize.x, look.halfSize.y, look.halfSize.z});
    if (smallest <= 0) throw std::runtime_error("its size has a side of 0");
    look.radius = std::min(part.value("round", smallest * 0.3f), smallest);
    look.top = part.value("top", 1.0f);
    look.bend = glm::radians(part.value("bend", 0.0f));
    look.shine = part.value("shine", 0.06f);
    piece.solid = solid == "box" ? Solid::Box : look.bend != 0 ? Solid::Tube : Solid::Round;
    piece.bone = bone;
    // The shift goes into this piece alone; child parts still start from `fixed` without it.
    piece.place = fixed * Placed(ReadVector(part, "shift", Vec3(0)), Quat(1, 0, 0, 0), Vec3(1));
    // Only the name is stored. ColourOf resolves it per palette, so one ModelData can serve
    // several sides.
    piece.colour = part.value("colour", "cloth");
    mData.pieces.push_back(piece);
  }

  struct Key {
    float time;
    Vec3 value;
    Ease ease;
  };

  static std::vector<Key> ReadKeys(const Json& list) {
    std::vector<Key> keys;
    for (const Json& json : list) {
      if (json.size() < 4) throw std::runtime_error("a key is a time and three numbers");
      const Vec3 value{json[1].get<float>(), json[2].get<float>(), json[3].get<float>()};
      keys.push_back({json[0].get<float>(), value, json.size() > 4 ? ReadEase(json[4]) : Ease::InOutSine});
    }
    // Equal times pass, and make the value jump there.
    if (!std::ranges::is_sorted(keys, {}, &Key::time)) throw std::runtime_error("keys are not in order of time");
    return keys;
  }

  static Vec3 At(const std::vector<Key>& keys, float time, Vec3 otherwise) {
    if (keys.empty()) return otherwise;
    // Finds the first key later than `time`. The key before it is then at or before `time`, so the
    // division below never meets a span of 0. With keys at 0 and 0.2, time 0.1 gives a share of
    // 0.5.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const Key& before = *(next - 1);
    const float share = (time - before.time) / (next->time - before.time);
    return Lerp(before.value, next->value, Easing(next->ease).At(share));
  }

  void AddClip(ModelData::Clip& clip, const Json& json) {
    clip.length = json.value("length", 1.0f);
    clip.loop = json.value("loop", false);
    if (clip.length <= 0 || clip.length > 60) throw std::runtime_error("its length is no number of seconds up to 60");
    const Json marks = json.value("marks", Json::object());
    for (const auto& [time, mark] : marks.items()) clip.marks.emplace_back(std::stof(time), mark.get<std::string>());
    // The JSON object orders its keys as text, which would put "10" before "2".
    std::ranges::sort(clip.marks);

    struct Track {
      std::vector<Key> at, turn, scale;
    };
    // Ordered by bone index. `clip.bones` and the poses of each frame are both filled from this
    // order and must agree.
    std::map<int, Track> tracks;
    for (const auto& [name, list] : json.items()) {
      // Entries without a dot, such as "length", are no tracks. Splitting at the last dot lets a
      // part's name contain dots.
      const size_t dot = name.rfind('.');
      if (dot == name.npos) continue;
      const int bone = mData.FindBone(name.substr(0, dot));
      if (bone < 0) throw std::runtime_error("no part \"" + name.substr(0, dot) + "\"");
      const std::string what = name.substr(dot + 1);
      Track& track = tracks[bone];
      if (what != "at" && what != "turn" && what != "scale") throw std::runtime_error("no track \"" + name + "\"");
      (what == "at" ? track.at : what == "turn" ? track.turn : track.scale) = ReadKeys(list);
    }
    // Thirty poses a second; between them lines are as good as the eases.
    clip.frames = std::max(2, int(std::ceil(clip.length * 30)) + 1);
    for (const auto& [bone, track] : tracks) clip.bones.push_back(bone);
    // Half a second gives 16 frames, numbered 0 to 15, and frame 15 falls exactly on 0.5. A
    // missing track yields 0 or a scale of 1, which leaves the part's rest pose as it is.
    for (int frame = 0; frame < clip.frames; ++frame) {
      const float time = clip.length * float(frame) / float(clip.frames - 1);
      for (const auto& [bone, track] : tracks)
        clip.poses.push_back(
            {At(track.at, time, Vec3(0)), FromEuler(At(track.turn, time, Vec3(0))), At(track.scale, time, Vec3(1))});
    }
  }

  ModelData& mData;
  std::string mPlace = "the model";
};

}  // namespace

// The pointer leads into `parts` itself, for changing in place, and holds only until an array on
// its way grows.
static Json* FindPart(Json& parts, const std::string& name) {
  for (Json& part : parts) {
    if (part.value("name", "") == name) return &part;
    if (part.contains("parts"))
      if (Json* found = FindPart(part["parts"], name)) return found;
  }
  return nullptr;
}

// A name with a slash is taken as a path. Otherwise the first folder that has the file wins, in
// the order of FigureFolders.
static std::string PathOfModel(const std::string& name) {
  if (name.find('/') != name.npos) return "Models/" + name;
  for (const std::string_view kind : ModelData::FigureFolders) {
    const std::string path = "Models/" + std::string(kind) + "/" + name;
    if (Resources::Find(path, Resources::Kind::Text)) return path;
  }
  return "Models/" + name;
}

static Json ReadFile(const std::string& name, int depth) {
  const std::string path = PathOfModel(name);
  const std::optional<std::string> text = Resources::Text(path);
  if (!text) throw std::runtime_error("no model " + path);
  // Depth grows with each nested "use", so a circle of files ends here instead of recursing
  // forever.
  if (depth > 8) throw std::runtime_error(path + " uses itself");
  try {
    return Json::parse(*text);
  } catch (const Json::exception& error) {
    throw std::runtime_error(path + ": " + error.what());
  }
}

// A part with everything that it takes from the file named by its "use".
static Json Filled(Json part, int depth) {
  if (part.contains("use")) {
    Json whole = Filled(ReadFile(part["use"], depth), depth + 1);
    // Must go before the merge, or it would return to the result and be loaded again when a parent
    // fills its children a second time.
    part.erase("use");
    // The part's own entries win over the file's. Objects merge, but arrays are replaced whole, so
    // its own "parts" displace those of the file, and a null removes an entry.
    whole.merge_patch(part);
    part = std::move(whole);
  }
  if (part.contains("parts"))
    for (Json& child : part["parts"]) child = Filled(std::move(child), depth);
  return part;
}

static void AddPart(Json& model, const Json& part) {
  Json* same = part.contains("name") ? FindPart(model["parts"], part["name"]) : nullptr;
  Json* above = part.contains("on") ? FindPart(model["parts"], part["on"]) : nullptr;
  if (part.contains("on") && !above) throw std::runtime_error("no part \"" + part["on"].get<std::string>() + "\"");
  // A known name is patched where it already stands, even if "on" names another parent.
  if (same) {
    same->merge_patch(part);
  } else {
    (above ? (*above)["parts"] : model["parts"]).push_back(part);
  }
}

// A clip of `clips` with everything that it takes from the clip named by its "use": another of them, or one from
// `before`.
static Json WholeClip(const std::string& name, const Json& clips, const Json& before, int depth = 0) {
  const Json& clip = clips[name];
  if (!clip.contains("use")) return clip;
  const std::string from = clip["use"];
  // A clip that uses its own name means the one from `before`, so "Run" can extend the "Run" of a
  // used model.
  const bool here = from != name && clips.contains(from);
  if (depth > 8 || (!here && !before.contains(from)))
    throw std::runtime_error("clip " + name + ": no clip \"" + from + "\"");
  Json whole = here ? WholeClip(from, clips, before, depth + 1) : before[from];
  // Entries not named again stay. In the header's example "Walk" keeps the keys of "Run" up to
  // 0.4, and the last value then holds until 0.8.
  whole.merge_patch(clip);
  return whole;
}

// Lays a model over another one, after the models that it uses itself.
static void Lay(Json& model, const Json& json, int depth = 0) {
  const Json use = json.value("use", Json::array());
  for (const Json& name : use.is_array() ? use : Json::array({use})) Lay(model, ReadFile(name, depth), depth + 1);
  for (const auto& [key, value] : json.items()) {
    if (key == "parts") {
      for (const Json& part : value) AddPart(model, Filled(part, depth));
    } else if (key == "clips") {
      // A copy, so that clips written in this loop are not taken for those of the used models.
      const Json before = model.value(key, Json::object());
      for (const auto& [name, clip] : value.items()) model[key][name] = WholeClip(name, value, before);
    } else if (key == "colours") {
      model[key].update(value);
    } else {
      model[key] = value;
    }
  }
}

// `read` is called inside the try, so that failures to find or parse the file also get the model's
// name.
static std::shared_ptr<const ModelData> Read(std::string_view name, const std::function<Json()>& read) {
  auto data = std::make_shared<ModelData>();
  data->name = name;
  ModelReader reader(*data);
  try {
    Json model = Json::object();
    Lay(model, read());
    reader.Read(model);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("model {}, {}: {}", name, reader.Place(), error.what()));
  }
  return data;
}

std::shared_ptr<const ModelData> ModelData::Load(std::string_view name) {
  // Never freed, so it stays usable while other statics are destroyed at exit.
  static auto& known = *new std::map<std::string, std::shared_ptr<const ModelData>, std::less<>>;
  const auto found = known.find(name);
  if (found != known.end()) return found->second;
  // The right side is evaluated first, so a load that throws leaves no empty entry behind and the
  // next call tries again.
  return known[std::string(name)] = Read(name, [&] { return ReadFile(std::string(name), 0); });
}

std::shared_ptr<const ModelData> ModelData::Parse(std::string_view name, std::string_view json) {
  return Read(name, [&] { return Json::parse(json); });
}

int ModelData::FindBone(std::string_view bone) const {
  const auto found = std::ranges::find(bones, bone, &Bone::name);
  return found == bones.end() ? -1 : int(found - bones.begin());
}

// A text that is neither a known name nor a readable colour gives a default Colour instead of an
// error.
Colour ModelData::ColourOf(const std::string& part, std::string_view palette) const {
  for (const std::map<std::string, Colour>* known : {&colours, &Palette(palette)})
    if (const auto found = known->find(part); found != known->end()) return found->second;
  return Colour::Parse(part).value_or(Colour());
}

// The file is read at the first call and kept. If that throws, the next call tries again, as the
// static was not initialised.
const std::map<std::string, Colour>& Palette(std::string_view name) {
  static const auto& palettes = *[] {
    auto* read = new std::map<std::string, std::map<std::string, Colour>, std::less<>>;
    const std::optional<std::string> text = Resources::Text("Models/Palettes");
    if (!text) throw std::runtime_error("no Models/Palettes");
    const Json json = Json::parse(*text);
    for (const auto& [side, colours] : json.items())
      for (const auto& [part, colour] : colours.items())
        (*read)[side][part] = Colour::Parse(colour.get<std::string>()).value();
    return read;
  }();
  static const std::map<std::string, Colour> none;
  const auto found = palettes.find(name);
  return found == palettes.end() ? none : found->second;
}

}  // namespace engine
