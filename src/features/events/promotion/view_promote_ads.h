// One promotion picture, with a box that keeps it away for the rest of the day.
//
// A picture lies below IMG_AD, in the patch or among the resources. Its name ends in "EN" or "CNT" for those languages;
// the plain name is the Chinese one, and serves the others only as a last resort. The pictures that the game is shipped
// with have no words of their own: the template Poster/<name> lays figures and texts over them, in every language.
#pragma once
#include "ui/view.h"

namespace features {

class ViewPromoteAds : public ui::View {
 public:
  PART(engine::Picture, textureImage);
  PART(engine::Button, buttonNotShow);
  PART(engine::Sprite, spriteCheckbox);

  engine::Event<> keptAway;  // raised when the view closes and the picture shall not come again today

  // `offersBox`: the player may tick "not again today". Without the box, the picture never comes again on this day.
  void SetInfo(const std::string& textureName, bool offersBox);
  const std::string& TextureName() const { return mTextureName; }

  void OnStart() override;
  void OnClose() override;

 private:
  void Load();
  void SetNotShow(bool notShow);

  std::string mTextureName;
  bool mNotShow = false;
};

}  // namespace features
