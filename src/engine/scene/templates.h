// Templates: objects described in JSON files, resources/Prefab/<path>.json.
//
//   Object& row = Templates::Make("View/Mail/Row", list);
//   ViewMail& view = Templates::Make<ViewMail>("View/Mail/ViewMail", popups);
//
// An object has "name", "tag", "layer", "active", "at" [x, y(, z)], "rotation" (degrees, of z or [x, y, z]), "scale"
// (one number or a list), "size" [width, height], "components" and "children". A component has its "type", "enabled"
// and the fields of its class (field.h):
//
// - A reference binds by itself to the object of the field's own name, at any depth, but not inside objects that carry
//   a component of the game. Otherwise it names a path below its object ("Detail/title", "." and ".." included), and an
//   array a path with `*` or a list of paths. The field's type picks the component.
// - A record (RECORD in type.h) is { its fields }, with "below": a path where its references begin; or only that path.
// - Another template is "@View/Mail/Row".
// - "style": "Ink" gives a component the fields of that style in Prefab/Styles.json, except those it names itself.
//
// "use": "@Parts/CloseButton" makes an object from another template. What stands beside it replaces that template's
// own, components and children are added, and "set" changes what is inside:
//
//   "set": { "icon/shade": { "active": false, "Sprite": { "name": "close" } }, ".": { "tag": "close" } }
//
// "components" and "children" are added there too. A template that is meant to be used names what may be changed, so
// that its users need not know its inside:
//
//   "parameters": { "key": "face/label:Label.key" }           in Parts/ButtonGreen.json
//   { "use": "@Parts/ButtonGreen", "key": "LOC_SEND" }
//
// Each template is read, checked and bound once; copies are then made from the result.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/field.h"
#include "engine/scene/object.h"

namespace engine {

struct Templates {
  static constexpr std::string_view Styles = "Styles";  // the one file among them that is no template

  // Makes a copy as the last child of `parent`, in the parent's layer, at the place the template gives its root. All
  // fields of all its components are bound before the first Created(), and every Created() has run on return. Throws
  // when there is no such template or it has faults; the message names them.
  static Object& Make(std::string_view path, Object* parent = nullptr);
  // Does the same, and returns the component of type T on the copy's root or below it.
  template <class T>
  static T& Make(std::string_view path, Object* parent = nullptr);
  // Null, with a warning in the log, when there is no such template.
  static Object* TryMake(std::string_view path, Object* parent = nullptr);

  static bool Has(std::string_view path);
  // Every fault in it, one line each with file, object and field.
  static std::vector<std::string> Check(std::string_view path);
  // Forgets what was parsed, so that changed files are read again.
  static void Forget();

  // Reads the text of a template; none when there is no such file. Tests replace `read` by their own function.
  static std::optional<std::string> ReadResource(std::string_view path);
  static inline std::function<std::optional<std::string>(std::string_view path)> read = ReadResource;
};

// A field that names a template.
class Template {
 public:
  Template() = default;
  explicit Template(std::string path) : mPath(std::move(path)) {}
  const std::string& Path() const { return mPath; }
  explicit operator bool() const { return !mPath.empty(); }

  Object& Make(Object* parent = nullptr) const { return Templates::Make(mPath, parent); }
  template <class T>
  T& Make(Object* parent = nullptr) const {
    return Templates::Make<T>(mPath, parent);
  }

 private:
  std::string mPath;
};

template <>
struct Loader<Template> : ValueLoader<Template> {
  static constexpr bool Binds = true;  // so that a forgotten one is reported; null leaves it empty
  void Read(const FieldSource& from);
};

template <class T>
T& Templates::Make(std::string_view path, Object* parent) {
  Object& object = Make(path, parent);
  if (T* component = object.GetBelow<T>()) return *component;
  object.DestroyNow();
  throw std::runtime_error(std::string(path) + " has no " + ClassName(typeid(T)));
}

}  // namespace engine
