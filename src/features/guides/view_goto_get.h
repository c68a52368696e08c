// The where-to-get guides: popups that name an item, list the places that give it (sources.h) and lead there.
//
//   ViewGotoGet::ShowFor(itemId);                               // the guide that suits any item of the bag
//   ViewGotoGetArmyEquipment::Open(itemId, 4);                  // this guide, or the empty one when it lists nothing
//   ViewManager::Show<ViewGotoGetBattleSoul>().SetInfo();       // a guide with fixed sources
//
// Call a guide's SetInfo() only once. The guides differ in which screens they close on the way to a source, and when.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/guides/sources.h"
#include "ui/view.h"

namespace features {

class ViewGotoGet : public ui::View {
 public:
  PART(engine::Sprite, spriteIcon, spriteIconColor);
  PART(engine::Label, labelName, labelNum, labelDes);
  PART(engine::List, list);
  PART(engine::Object, nowhere);  // shown instead of an empty list

  static void ShowFor(int itemId);
  int ID() const { return mID; }

 protected:
  void Fill(int itemId, const std::vector<Source>& sources);
  virtual void Go(const Source& source);  // runs on a tap on a row; by default closes the map and calls Leave()
  // Closes the guide and the screens below it, and opens the source when the guide has faded.
  void Leave(const Source& source);
  // Opens the source over the screens below; the guide closes when that has started.
  ui::View* OpenOver(const Source& source);

 private:
  int mID = 0;
};

// For an item that no place is known for.
class ViewGotoGetEmpty : public ViewGotoGet {
 public:
  void SetInfo(int itemID) { Fill(itemID, {}); }
};

// For kit, and for all items without a guide of their own.
class ViewGotoGetArmyEquipment : public ViewGotoGet {
 public:
  static bool HasCheckLevel(int id) { return HasEquipmentSources(id); }
  static void Open(int id, int requireCount);
  // With a `requireCount` other than 0, going to a source makes the item the tracked equipment (enter_battle.h).
  void SetInfo(int index, int requireCount);

 private:
  void Go(const Source& source) override;
  int mRequireCount = 0;
};

class ViewGotoGetEmblem : public ViewGotoGet {
 public:
  static bool HasCheckLevel(int id) { return !PennantSources(id).empty(); }
  static void Open(int id);
  static void OpenForHero(int heroId);  // the pennants that recruit him and raise his stars
  void SetInfo(int index);

 private:
  void Go(const Source& source) override;
};

class ViewGotoGetBattleSoul : public ViewGotoGet {
 public:
  void SetInfo();

 private:
  void Go(const Source& source) override;
};

class ViewGotoGetHillStone : public ViewGotoGet {
 public:
  void SetInfo();
  void GoToRandomMission();

 private:
  void Go(const Source& source) override;
};

class ViewGotoGetItemGold : public ViewGotoGet {
 public:
  enum class GoldEnter { Unkown, HOME, CRUSADE, HEROINFO, MAP };  // the screen below the guide
  void SetInfo(GoldEnter enterType);

 private:
  void Go(const Source& source) override;
  GoldEnter mEnterType = GoldEnter::Unkown;
};

class ViewGotoGetItemRune : public ViewGotoGet {
 public:
  void SetInfo(bool isNormal);

 private:
  void Go(const Source& source) override;
};

}  // namespace features
