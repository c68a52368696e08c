/*
 * Turns the JSON text of a template into a bound Parsed, once per path, and then stamps object
 * trees from it. Find() is the way in: a TemplateReader composes the text with what it uses, lists
 * the objects in tree order, and binds the component fields through FieldSource. Faults are
 * collected rather than thrown while reading, and Make() refuses a Parsed that has some. Nodes,
 * components and references are held as indexes, so the result serves for any number of copies.
 * Two caches stand behind this, the composed texts of used templates and the parsed results, and
 * Templates::Forget() empties both.
 */
#include "engine/scene/templates.h"

#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace engine {

using Json = nlohmann::ordered_json;
namespace {

// One component of an object. Its index in Node::parts is also its index among the components of
// the copied object, which Make() relies on when it writes the fields.
struct Part {
  const Type* type;
  bool enabled = true;
  // Holds only the fields that have something to write; the others keep what the component's
  // constructor gave them.
  std::vector<std::unique_ptr<FieldValue>> fields;
};

// Nodes lie in the order of the tree, so a branch is the unbroken range from its own index up to
// `end`. A root with the children A (which holds B) and C gives the indexes 0, 1, 2, 3 and the
// ends 4, 3, 3, 4.
struct Node {
  std::string name, tag;
  int parent;   // -1: the root
  int end = 0;  // the first object after this one's branch
  Vec3 at{0}, rotation{0}, scale{1};
  Vec2 size{0};
  bool active = true;
  int layer = -1;  // -1: the parent's
  std::vector<Part> parts;
};

// A template, read and bound: copies are made from this alone. Objects stand in the order of the tree.
struct Parsed {
  std::vector<Node> nodes;
  std::vector<std::string> faults;
};

// Only the first '*' is a wildcard. The test of the size keeps the two halves from sharing
// letters: "ab*ba" does not fit "aba", as 3 is less than 4.
bool Matches(std::string_view pattern, std::string_view name) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return pattern == name;
  const std::string_view before = pattern.substr(0, star), after = pattern.substr(star + 1);
  return name.size() >= before.size() + after.size() && name.starts_with(before) && name.ends_with(after);
}

// Null means that the key is absent or `json` is no object. A key written as null gives a pointer
// to a null value instead, and FieldSource tells the two apart.
const Json* Member(const Json& json, std::string_view name) {
  const auto found = json.is_object() ? json.find(name) : json.end();
  return found == json.end() ? nullptr : &*found;
}

// The bool of starts_with serves as the offset, 1 or 0, so "@View/Mail/Row" loses its sign and a
// bare path stays as it is.
std::string PathOf(std::string_view reference) { return std::string(reference.substr(reference.starts_with('@'))); }

// The texts that other templates use, with all that they use themselves: some parts stand in every screen.
std::map<std::string, std::shared_ptr<const Json>>& UsedTexts() {
  static auto& texts = *new std::map<std::string, std::shared_ptr<const Json>>;
  return texts;
}

}  // namespace

// Reads one template: first the text with all that it uses, then its objects, then the fields of their components,
// which may refer to any object.
class TemplateReader {
 public:
  // Compose() runs in the initializer list, before the body. When it finds faults, the nodes stay
  // empty, which Templates::Has() takes into account.
  TemplateReader(const std::string& path, Parsed& parsed)
      : mFile(path + ".json"), mNodes(parsed.nodes), mFaults(parsed.faults), mJson(Compose(path)) {
    if (!mFaults.empty()) return;
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path becomes the name;
    // "View/Mail/Row" gives "Row".
    if (!mJson.contains("name")) mJson["name"] = path.substr(path.rfind('/') + 1);
    // Styles come after composing, so that fields changed by "set" or a parameter count as the
    // component's own and win over the style. They come before AddNode(), which keeps pointers
    // into this JSON.
    ApplyStyles(mJson);
    AddNode(mJson, -1);
    // A second pass, because a reference may point to an object further down, and the searches
    // need `end` and the parts of all nodes.
    for (int node = 0; node < int(mNodes.size()); ++node)
      for (size_t part = 0; part < mNodes[node].parts.size(); ++part)
        ReadFields(node, mNodes[node].parts[part], *mParts[node][part]);
  }

 private:
  friend class FieldSource;

  // Records and goes on, so one reading can report many faults. Used() compares the number of
  // faults to learn whether a text is sound.
  void Fault(const std::string& place, const std::string& text) {
    mFaults.push_back(mFile + ": " + place + ": " + text);
  }

  Json Compose(const std::string& path) {
    const std::optional<std::string> text = Templates::read(path);
    Json json;
    if (!text) {
      Fault(path, "there is no such template");
      return json;
    }
    // mUsing is the chain of templates now being composed. If A uses B and B uses A, the chain is
    // A, B when A is asked for again, and the reading stops here instead of running on without
    // end.
    if (std::ranges::find(mUsing, path) != mUsing.end()) {
      Fault(path, "uses itself");
      return json;
    }
    mUsing.push_back(path);
    try {
      // The last two arguments make the parser throw on bad text and skip comments in the JSON.
      json = Json::parse(*text, nullptr, true, true);
      // Inside the same try, since a wrong type in the text, such as a number after "use", also
      // throws a JSON exception and should become a fault.
      Expand(json, path);
    } catch (const Json::exception& error) {
      Fault(path, error.what());
    }
    // Reached after a caught exception too. Leaving the chain lets the same template be used again
    // beside this one.
    mUsing.pop_back();
    return json;
  }

  // Composed once for all its users, unless it has faults: each of them reports those.
  std::shared_ptr<const Json> Used(const std::string& path) {
    if (const auto known = UsedTexts().find(path); known != UsedTexts().end()) return known->second;
    const size_t faults = mFaults.size();
    const auto text = std::make_shared<const Json>(Compose(path));
    if (mFaults.size() == faults) UsedTexts()[path] = text;
    return text;
  }

  // Puts the used template in the place of "use". What stands beside it replaces the template's own, components and
  // children are added, and "set" and the template's parameters change what is inside.
  void Expand(Json& node, const std::string& place) {
    if (!node.is_object()) return Fault(place, "an object is expected");
    if (node.contains("use")) {
      // A copy, because the cached text is shared by all users and the changes below belong to
      // this one.
      Json base = *Used(PathOf(node["use"].get<std::string>()));
      // Compose() has already reported why there is no object here.
      if (!base.is_object()) return;
      // Keys work in the order of the file, so a "set" can reach children that were added by a key
      // before it.
      for (auto& [key, value] : node.items()) {
        // Looked up anew for each key, because Merge() can add members to `base` and thereby move
        // those it has. A key that is a parameter goes to its target even when objects have a key
        // of that name.
        const Json* parameters = Member(base, "parameters");
        if (const Json* target = parameters ? Member(*parameters, key) : nullptr)
          SetParameter(base, target->get<std::string>(), value, place);
        else if (key == "set")
          for (auto& [path, changes] : value.items()) Set(base, path, changes, place);
        else if (key != "use")
          Merge(base, key, value);
      }
      node = std::move(base);
    }
    // Children of the used template hold no "use" any more and pass through unchanged; those added
    // by the merge or by "set" are expanded here.
    if (node.contains("children"))
      for (Json& child : node["children"]) Expand(child, place + "/" + child.value("name", "?"));
  }

  // Components, children and parameters are added; any other key is replaced.
  static void Merge(Json& node, const std::string& key, const Json& value) {
    if (key == "components" || key == "children")
      for (const Json& one : value) node[key].push_back(one);
    else if (key == "parameters")
      node[key].update(value);
    else
      node[key] = value;
  }

  // The target is "face/label:Label.key", or "card:size" for a key of the object itself.
  void SetParameter(Json& base, const std::string& target, const Json& value, const std::string& place) {
    const size_t colon = target.find(':');
    if (colon == target.npos) return Fault(place, "the parameter \"" + target + "\" is not like \"label:Label.key\"");
    const std::string key = target.substr(colon + 1);
    const size_t dot = key.find('.');
    Json changes;
    if (dot == key.npos)
      changes[key] = value;
    else
      changes[key.substr(0, dot)][key.substr(dot + 1)] = value;
    Set(base, target.substr(0, colon), changes, place);
  }

  // Puts the fields of a component's "style" in its place. Those that the component names itself stay.
  void ApplyStyles(Json& node) {
    if (node.contains("children"))
      for (Json& child : node["children"]) ApplyStyles(child);
    if (!node.contains("components")) return;
    for (Json& component : node["components"]) {
      const Json* name = Member(component, "style");
      if (!name) continue;
      // The styles are grouped by component type and then by name, and go through the same cache
      // as used templates.
      if (!mStyles) mStyles = Used(std::string(Templates::Styles));
      const Json* ofType = Member(*mStyles, component.value("type", ""));
      // emplace leaves a key that is already there alone, which lets the component's own fields
      // win. It may also move the component's members, so `name` is not read after it.
      if (const Json* style = ofType && name->is_string() ? Member(*ofType, name->get<std::string>()) : nullptr)
        for (const auto& [key, value] : style->items()) component.emplace(key, Json(value));
      else
        Fault(node.value("name", ""), "there is no style " + name->dump());
      // Removed because ReadFields() would report "style" as an unknown field.
      component.erase("style");
    }
  }

  // "set": { "Detail/labelTitle": { "active": false, "Label": { "size": 20 } } }; "." is the used object itself.
  void Set(Json& base, const std::string& path, const Json& changes, const std::string& place) {
    const auto find = [](Json& list, const char* key, const std::string& name) -> Json* {
      for (Json& one : list)
        if (one.value(key, "") == name) return &one;
      return nullptr;
    };
    Json* node = &base;
    std::istringstream names(path == "." ? "" : path);
    // Stops at the first name that is not found, which leaves `node` null for the fault below.
    for (std::string name; node && std::getline(names, name, '/');) node = find((*node)["children"], "name", name);
    if (!node) return Fault(place, "\"set\" finds no object " + path);
    for (const auto& [key, value] : changes.items()) {
      // The case of the first letter decides: lower case is a key of the object itself, otherwise
      // a component type. The component's named fields are replaced whole, and of several
      // components of that type only the first is changed.
      if (std::islower(key[0]))
        Merge(*node, key, value);
      else if (Json* component = find((*node)["components"], "type", key))
        component->update(value);
      else
        Fault(place, "\"set\" finds no " + key + " on " + path);
    }
  }

  // Adds the object before its children, so a parent's index is lower than theirs. mNodes and
  // mParts grow together and share their indexes.
  void AddNode(const Json& json, int parent) {
    const int index = int(mNodes.size());
    mNodes.push_back({.name = json.value("name", ""), .parent = parent});
    mParts.emplace_back();
    // Valid only until mNodes grows, so the children are added after the loop over the keys, and
    // `end` is set through the index.
    Node& node = mNodes.back();
    const std::string place = PlaceOf(index);
    // "use" is gone by now and "set" is taken up only beside a "use", so a "set" on its own ends
    // as an unknown key.
    for (const auto& [key, value] : json.items()) {
      const FieldSource from = Source(&value, index, key, place + ", " + key);
      // Fills up a missing third number: "at" [10, 20] becomes (10, 20, 0), while "scale" [2, 2]
      // becomes (2, 2, 1).
      const auto vector = [&](float rest) {
        std::vector<float> numbers = from.Numbers(2, 3);
        numbers.resize(3, rest);
        return Vec3(numbers[0], numbers[1], numbers[2]);
      };
      if (key == "tag")
        node.tag = from.Text();
      else if (key == "active")
        node.active = from.Flag();
      else if (key == "layer")
        node.layer = int(from.WholeNumber(0, 31));
      else if (key == "at")
        node.at = vector(0);
      else if (key == "rotation")
        node.rotation = value.is_number() ? Vec3(0, 0, from.Number()) : vector(0);
      else if (key == "scale")
        node.scale = value.is_number() ? Vec3(from.Number()) : vector(1);
      else if (key == "size")
        node.size = Vec2(vector(0));
      else if (key == "components")
        for (const Json& component : value) AddPart(component, index);
      else if (key != "name" && key != "children" && key != "parameters")
        from.Fault("is unknown");
    }
    if (const Json* children = Member(json, "children"))
      for (const Json& child : *children) AddNode(child, index);
    mNodes[index].end = int(mNodes.size());
  }

  // When the type is unknown or cannot be made, neither list grows, so parts and their texts stay
  // in step.
  void AddPart(const Json& json, int node) {
    const std::string name = json.value("type", "");
    const Type* type = Type::Find(name);
    if (!type || !type->make) return Fault(PlaceOf(node), "there is no component " + name);
    // One instance for each type, which never gets an object and lives as long as the reader. The
    // constructor of a component therefore also runs during reading and must not count on an
    // object.
    if (!mSamples.contains(type)) mSamples[type] = type->make();
    mNodes[node].parts.push_back({.type = type});
    // Points into mJson, which must not change from here on.
    mParts[node].push_back(&json);
  }

  // The first loop finds keys that no field claims. The second goes through the fields of the
  // class and not the keys, because a reference that is not written still has to bind by its name.
  void ReadFields(int node, Part& part, const Json& json) {
    const std::string place = PlaceOf(node) + ", " + part.type->name + ".";
    const std::vector<Field>& fields = part.type->AllFields();
    for (const auto& [key, value] : json.items()) {
      if (key == "enabled")
        part.enabled = Source(&value, node, key, place + key).Flag();
      else if (key != "type" && std::ranges::find(fields, key, &Field::name) == fields.end())
        Fault(place + key, "there is no such field");
    }
    for (const Field& field : fields)
      if (auto value = field.read(Source(Member(json, field.name), node, field.name, place + field.name), field.offset))
        part.fields.push_back(std::move(value));
  }

  FieldSource Source(const Json* value, int node, std::string name, std::string place) {
    FieldSource source;
    source.mReader = this;
    source.mValue = value;
    source.mName = std::move(name);
    source.mPlace = std::move(place);
    source.mBelow = node;
    return source;
  }

  std::string PlaceOf(int node) const {
    const Node& one = mNodes[node];
    return one.parent < 0 ? one.name : PlaceOf(one.parent) + "/" + one.name;
  }

  // The first component that fits; -1: none.
  int FindPart(int node, FieldSource::Fits fits) const {
    const std::vector<Part>& parts = mNodes[node].parts;
    for (size_t i = 0; i < parts.size(); ++i)
      if (fits(*mSamples.at(parts[i].type))) return int(i);
    return -1;
  }

  // Objects of that name at any depth, but not inside those that carry a component of the game.
  std::vector<int> FindNamed(int below, std::string_view name) const {
    std::vector<int> found;
    for (int i = below + 1; i < mNodes[below].end;) {
      if (Matches(name, mNodes[i].name)) found.push_back(i);
      const bool closed = std::ranges::any_of(mNodes[i].parts, [](const Part& part) { return part.type->ofGame; });
      i = closed ? mNodes[i].end : i + 1;
    }
    return found;
  }

  // "Detail/Gift/Slot_*". The first name may stand deeper when no child has it; "." and ".." as in file paths.
  std::vector<int> FindPath(int below, const std::string& path) const {
    std::vector<int> found{below};
    std::istringstream names(path);
    for (std::string name; std::getline(names, name, '/');) {
      std::vector<int> next;
      for (const int from : found) {
        if (name == ".")
          next.push_back(from);
        else if (name == "..")
          next.push_back(std::max(mNodes[from].parent, 0));
        else
          for (int i = from + 1; i < mNodes[from].end; i = mNodes[i].end)
            if (Matches(name, mNodes[i].name)) next.push_back(i);
      }
      // Only while the search still stands at its start; a later name that is missing leaves the
      // result empty.
      if (next.empty() && found == std::vector{below}) next = FindNamed(below, name);
      found = std::move(next);
    }
    return found;
  }

  std::string mFile;
  std::vector<Node>& mNodes;
  std::vector<std::string>& mFaults;
  std::vector<std::string> mUsing;
  // Stands after the members that Compose() uses, because members are initialized in the order of
  // their declaration.
  Json mJson;
  std::shared_ptr<const Json> mStyles;                         // read when the first one is needed
  std::vector<std::vector<const Json*>> mParts;                // the text of each object's components
  std::map<const Type*, std::unique_ptr<Component>> mSamples;  // to ask what a component is
};

// The caller must have checked that the pointer is not null.
static const Json& Of(const void* value) { return *static_cast<const Json*>(value); }

void FieldSource::Fault(const std::string& text) const { mReader->Fault(mPlace, text); }
bool FieldSource::IsNull() const { return mValue && Of(mValue).is_null(); }

bool FieldSource::IsList() const { return mValue && Of(mValue).is_array(); }

bool FieldSource::Flag() const {
  if (mValue && Of(mValue).is_boolean()) return Of(mValue).get<bool>();
  Fault("true or false is expected");
  return false;
}

std::string FieldSource::Text() const {
  if (mValue && Of(mValue).is_string()) return Of(mValue).get<std::string>();
  Fault("a text is expected");
  return {};
}

double FieldSource::Number() const {
  if (mValue && Of(mValue).is_number()) return Of(mValue).get<double>();
  Fault("a number is expected");
  return 0;
}

// Compares as double before a caller converts to int, so a number too large for int is reported
// and not cut. 3.0 counts as whole.
double FieldSource::WholeNumber(double from, double upTo) const {
  const double number = Number();
  if (number == std::floor(number) && number >= from && number <= upTo) return number;
  Fault(fmt::format("a whole number from {} to {} is expected", from, upTo));
  return 0;
}

std::vector<float> FieldSource::Numbers(size_t from, size_t upTo) const {
  std::vector<float> numbers;
  if (mValue && Of(mValue).is_array())
    for (const Json& one : Of(mValue))
      if (one.is_number()) numbers.push_back(one.get<float>());
  // Entries that are no numbers were left out, so [1, "a", 3] has 2 against a size of 3 and fails.
  // Without a value the list is empty, and a `from` of at least 1 ends the test before the pointer
  // is read.
  if (numbers.size() >= from && numbers.size() <= upTo && numbers.size() == Of(mValue).size()) return numbers;
  Fault(fmt::format("a list of {} numbers is expected", upTo));
  // Callers may index up to `from` even after a fault.
  return std::vector<float>(from);
}

// An array gives one source for each entry. For references a single path also does, and gives one
// source for each object it matches; an empty array is a valid empty list, but a path without a
// match is a fault.
std::vector<FieldSource> FieldSource::List(bool references) const {
  std::vector<FieldSource> list;
  const auto add = [&](const void* value, int match) {
    FieldSource one = *this;
    one.mValue = value;
    one.mMatch = match;
    one.mPlace += fmt::format("[{}]", list.size());
    list.push_back(std::move(one));
  };
  if (mValue && Of(mValue).is_array()) {
    for (const Json& one : Of(mValue)) add(&one, -1);
  } else if (!references) {
    Fault("a list is expected");
  } else if (Absent()) {
    Fault("a path or a list is expected, [] for none");
  } else {
    for (const int match : mReader->FindPath(mBelow, Text())) add(nullptr, match);
    if (list.empty()) Fault("nothing below matches it");
  }
  return list;
}

// Gives one source for each name, in that order, or an empty list when the place of the record
// cannot be bound; that fault is then recorded. If the value is only a path, or absent, the
// members have no values and bind by their names below that place.
std::vector<FieldSource> FieldSource::Members(const std::vector<std::string_view>& names) const {
  FieldSource below = *this;
  const Json* record = mValue && Of(mValue).is_object() ? &Of(mValue) : nullptr;
  const Json* root = record ? Member(*record, "below") : nullptr;
  if (root) below.mValue = root;
  if (root || !record) below.mBelow = below.Bind(nullptr, false).object;
  if (below.mBelow < 0) return {};
  if (record)
    for (const auto& [key, value] : record->items())
      if (key != "below" && std::ranges::find(names, key) == names.end()) Fault("there is no field " + key);

  std::vector<FieldSource> members;
  for (const std::string_view name : names)
    members.push_back(mReader->Source(record ? Member(*record, name) : nullptr, below.mBelow, std::string(name),
                                      mPlace + "." + std::string(name)));
  return members;
}

// An object without a fitting component does not count, so two objects of one name are no conflict
// when only one of them carries the type. Exactly one place must remain.
TemplatePlace FieldSource::Bind(Fits fits, bool optional) const {
  if (IsNull() && optional) return {};
  const std::string wanted = Absent() ? mName : mMatch < 0 ? Text() : mReader->mNodes[mMatch].name;
  const std::vector<int> objects = mMatch >= 0 ? std::vector{mMatch}
                                   : Absent()  ? mReader->FindNamed(mBelow, wanted)
                                               : mReader->FindPath(mBelow, wanted);
  std::vector<TemplatePlace> places;
  for (const int object : objects)
    if (const int part = fits ? mReader->FindPart(object, fits) : -1; !fits || part >= 0)
      places.push_back({object, part});
  if (places.size() == 1) return places.front();
  // Forgives only a reference that was not written at all. A written path without a match, or two
  // that fit, is a fault for optional fields too.
  if (places.empty() && Absent() && optional) return {};

  if (objects.empty())
    Fault("nothing below is named " + wanted);
  else if (places.empty())
    Fault(mReader->PlaceOf(objects.front()) + " has no component of its type");
  else
    Fault("doubtful: " + mReader->PlaceOf(places[0].object) + " and " + mReader->PlaceOf(places[1].object) + " fit");
  return {};
}

void Loader<Colour>::Read(const FieldSource& from) {
  const std::string text = from.Text();
  if (const std::optional<Colour> colour = Colour::Parse(text))
    value = *colour;
  else
    from.Fault("\"" + text + "\" is no colour like \"#1E2A38\"");
}

void Loader<Template>::Read(const FieldSource& from) {
  if (from.Absent()) return from.Fault("names no template; null for none");
  if (from.IsNull()) return;
  const std::string text = from.Text();
  value = Template(PathOf(text));
  // Checks only that the template exists and does not parse it, so a template may name itself or
  // one that names it back.
  if (!text.starts_with('@') || !Templates::Has(value.Path())) from.Fault("there is no template \"" + text + "\"");
}

static std::map<std::string, std::shared_ptr<const Parsed>, std::less<>>& Known() {
  static auto& known = *new std::map<std::string, std::shared_ptr<const Parsed>, std::less<>>;
  return known;
}

// A result with faults is kept as well, so a corrected file is read only after Forget(). The
// reader with its JSON and samples ends here; Parsed alone remains.
static std::shared_ptr<const Parsed> Find(std::string_view path) {
  if (const auto known = Known().find(path); known != Known().end()) return known->second;
  const auto parsed = std::make_shared<Parsed>();
  const TemplateReader reader(std::string(path), *parsed);
  return Known()[std::string(path)] = parsed;
}

std::optional<std::string> Templates::ReadResource(std::string_view path) {
  return Resources::Text("Prefab/" + std::string(path));
}

bool Templates::Has(std::string_view path) {
  const auto known = Known().find(path);
  // True does not mean free of faults. An entry without nodes says nothing, so the text itself is
  // asked for.
  return (known != Known().end() && !known->second->nodes.empty()) || read(path);
}
std::vector<std::string> Templates::Check(std::string_view path) { return Find(path)->faults; }
// Both go together: a composed text contains the old text of what it used, and would bring it back
// into newly parsed templates.
void Templates::Forget() {
  Known().clear();
  UsedTexts().clear();
}

// Null covers only a missing template; one with faults still throws from Make().
Object* Templates::TryMake(std::string_view path, Object* parent) {
  if (Has(path)) return &Make(path, parent);
  Log::Warning("there is no template {}", path);
  return nullptr;
}

Object& Templates::Make(std::string_view path, Object* parent) {
  // Holds the result by a share of its own, so emptying the cache in the meantime does not take it
  // away.
  const std::shared_ptr<const Parsed> parsed = Find(path);
  if (!parsed->faults.empty()) throw std::runtime_error(fmt::format("{}", fmt::join(parsed->faults, "\n")));

  TemplateCopy copy;
  copy.objects.reserve(parsed->nodes.size());
  // Owns the whole copy until it is complete: if something throws on the way, the objects made so
  // far go with it and the parent has not changed.
  std::unique_ptr<Object> root;
  for (const Node& node : parsed->nodes) {
    // The parent has a lower index, so its object is already in the list.
    Object* above = node.parent < 0 ? parent : copy.objects[node.parent];
    std::unique_ptr<Object> made = World::New(node.name, above);
    Object& object = *copy.objects.emplace_back(made.get());
    if (node.parent < 0)
      root = std::move(made);
    else
      World::Adopt(std::move(made), above);
    object.tag = node.tag;
    if (node.layer >= 0) object.layer = node.layer;
    object.SetPosition(node.at);
    if (node.rotation != Vec3(0)) object.SetRotation(FromEuler(node.rotation));
    object.SetScale(node.scale);
    object.SetSize(node.size);
    object.SetActive(node.active);
    for (const Part& part : node.parts) World::Attach(object, part.type->make(), part.type->hooks, part.enabled);
  }
  // Fields wait until all objects and components stand, since a reference may point forward. The
  // objects have the same indexes as the nodes.
  for (size_t i = 0; i < copy.objects.size(); ++i)
    for (size_t part = 0; part < parsed->nodes[i].parts.size(); ++part)
      for (const auto& field : parsed->nodes[i].parts[part].fields)
        field->Write(copy.objects[i]->Components()[part].get(), copy);

  Object& made = *root;
  // The finished tree is joined to the parent first, so the Created() calls that follow find it in
  // its place with its fields filled.
  World::Adopt(std::move(root), parent);
  World::Create(made);
  return made;
}

}  // namespace engine
