// Texts and pictures in the player's language.
//
// A fixed text is the `key` of its Label and needs nothing from here. After ChangeLanguage() all of them show the new
// language, and so do the components below.
#pragma once
#include "data/localisation.h"
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"

namespace ui {

// Stores the choice, loads its texts and shows them at once.
void ChangeLanguage(data::Language::Type language);
inline engine::Event<> languageChanged;  // for texts that code has put together

// Add this to a label whose text has values in it, or whose font size differs by language.
class LocalLabel : public engine::Component {
 public:
  struct OverrideSize {
    data::Language::Type language = data::Language::EN;
    int size = 0;
  };
  std::vector<OverrideSize> FIELD(overrideSizes);  // Chinese keeps the size of the template

  template <class... A>
  void Localize(int id, A... args) {
    mText = [=] { return data::Loc::Str(id, args...); };
    Refresh();
  }

  void Created() override;

 private:
  void Refresh();
  std::function<std::string()> mText;
  float mSize = 0;
};
RECORD(LocalLabel::OverrideSize, (language, size))

// Swaps a sprite by language: it adds "_EN" or "_CNT" to the sprite's name, unless `localImages` names another.
class LocalImage : public engine::Component {
 public:
  struct Image {
    data::Language::Type language = data::Language::EN;
    std::string filename;
  };
  bool FIELD(autoTranslate, true);
  std::vector<Image> FIELD(localImages);

  void Created() override;

 private:
  void Refresh();
  std::string mName;  // as the template has it, for simplified Chinese
};
RECORD(LocalImage::Image, (language, filename))

// The same for a world sprite (Sprite2D): it shows `SpriteName` with "_CN", "_CNT" or "_EN" added.
class LocalImageSprite : public engine::Component {
 public:
  std::string FIELD(SpriteName);

  void Started() override;

 private:
  void Refresh();
};

}  // namespace ui
