// The small parts of the home HUD.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"
#include "state/quests/quest_data.h"

namespace features {

// A picture behind several screens. It stays while one of them is open.
class Backdrop {
 public:
  void Show(const engine::Template& prefab);
  void Close();
  engine::Object* Find() const { return mTween ? &mTween->GetObject() : nullptr; }

 private:
  engine::Ref<engine::PlayTween> mTween;
  int mCount = 0;
};

// Names the next feature that will open, and when. Hidden when all are open.
class WidgetNewFeaturePreview : public engine::Component {
 public:
  PART(engine::Label, labelFeatureName, labelFeatureTip);

  void UpdateInfo();
};

// What the HUD needs of the widget that shows the story's quest. The quest screens derive theirs from it.
class MainQuestTip : public engine::Component {
 public:
  virtual void SetInfo(std::shared_ptr<state::QuestData> quest, engine::Callback<> claimed) = 0;
};

// Points a new player at a building.
class WidgetHomeHand : public engine::Component {
 public:
  void Show(engine::Object& target);
  void Hide() { GetObject().SetActive(false); }
};

}  // namespace features
