// One place where something can be obtained: a line of the lists that lead there. It has two looks, one for places that
// are open, with a button, and one for those that are still closed, with the condition.
// Its template is UI/Items/GotoGet.
#pragma once
#include "engine/widgets/buttons.h"
#include "state/quests/goto_data.h"

namespace ui {

class WidgetGotoGet : public engine::Component {
 public:
  struct Look {
    engine::Ref<engine::Object> root;
    engine::OptionalRef<engine::Label> labelNO, labelName, labelDes, labelDropDes;
    engine::OptionalRef<engine::Button> buttonGo;
  };
  struct UnitData {
    std::string Name, Des, Limit;  // Limit is the condition that unlocks the place
  };

  Look FIELD(ObjLock), FIELD(ObjUnlock);

  void SetInfo(int index, int itemId, const state::GotoData& place);
  // A place that the list describes itself.
  void SetInfo(int index, bool isLock, const UnitData& data, engine::Callback<> go);
  // A level of the map.
  void SetLevelInfo(int index, bool isLock, int itemId, const UnitData& data, int level, engine::Callback<int> go);

 private:
  Look& ShowLook(int index, bool isLock, const std::string& name, const std::string& des);
  void ShowDrop(Look& look, int itemId, bool shown, bool isElite);
};
RECORD(WidgetGotoGet::Look, (root, labelNO, labelName, labelDes, labelDropDes, buttonGo))

}  // namespace ui
