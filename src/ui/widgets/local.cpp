/*
 * Ties labels and sprites to the current language. Translate() is installed as the hook of Label
 * for fixed keys, while the three components listen to languageChanged and work out their text,
 * size or sprite name anew.
 */
#include "ui/widgets/local.h"

#include <boost/describe/enum_to_string.hpp>

#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/draw/sprite2d.h"

namespace ui {

using data::Language;
using data::LocalizationMgr;

COMPONENT(ui::LocalLabel, engine::Component)
COMPONENT(ui::LocalImage, engine::Component)
COMPONENT(ui::LocalImageSprite, engine::Component)

// An unknown key is shown as it is, so that the fault is visible.
static std::string Translate(std::string_view key) {
  const data::Key* known = data::LocalizationInfo.keys.Find(key);
  // A key can be known while the loaded table has no text for it, so both are tested.
  if (known && data::LocalizationCsvData::Data.contains(known->id)) return data::Loc::Str(known->id);
  engine::Log::Warning("There is no text for {}.", key);
  return std::string(key);
}
static const bool installed = [] {
  engine::Label::translate = Translate;
  return true;
}();

void ChangeLanguage(Language::Type language) {
  LocalizationMgr::SetSetting(language);
  LocalizationMgr::Init();
  // The order matters: the new texts must be loaded before labels are translated, and before the
  // listeners of the event ask for theirs.
  engine::Label::TranslateAll();
  languageChanged.Raise();
}

// Finds the entry for the current language. Simplified Chinese has none: it uses the template's own values.
template <class Item>
static const Item* ForLanguage(const std::vector<Item>& items) {
  const Language::Type now = LocalizationMgr::CurrentLanguage();
  const auto item = std::ranges::find(items, now, &Item::language);
  return now == Language::CN || item == items.end() ? nullptr : &*item;
}

void LocalLabel::Created() {
  // Taken before the first Refresh(), which may overwrite it; read later, an override could pass
  // for the template's size.
  mSize = Get<engine::Label>()->size;
  languageChanged.Add(this, &LocalLabel::Refresh);
  Refresh();
}

void LocalLabel::Refresh() {
  auto& label = *Get<engine::Label>();
  const OverrideSize* other = ForLanguage(overrideSizes);
  label.size = other ? float(other->size) : mSize;
  // Empty until Localize() is called. It keeps the id and values, not the finished text, so it can
  // be worded again in another language.
  if (mText) label.text = mText();
}

void LocalImage::Created() {
  mName = Get<engine::Sprite>()->name;
  languageChanged.Add(this, &LocalImage::Refresh);
  Refresh();
}

void LocalImage::Refresh() {
  const Language::Type now = LocalizationMgr::CurrentLanguage();
  if (!autoTranslate) return;
  const Image* other = ForLanguage(localImages);
  // A template name "Title" becomes "Title_EN" in English. The suffix goes on the stored name,
  // since adding it to the shown one would pile up with each change.
  const std::string suffix = now == Language::CN ? "" : std::string("_") + boost::describe::enum_to_string(now, "");
  Get<engine::Sprite>()->name = other ? other->filename : mName + suffix;
}

void LocalImageSprite::Started() {
  languageChanged.Add(this, &LocalImageSprite::Refresh);
  Refresh();
}

void LocalImageSprite::Refresh() {
  if (auto* sprite = Get<engine::Sprite2D>())
    sprite->name = SpriteName + "_" + boost::describe::enum_to_string(LocalizationMgr::CurrentLanguage(), "");
}

}  // namespace ui
