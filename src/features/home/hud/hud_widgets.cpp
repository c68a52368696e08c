/*
 * Runs three small parts of the home HUD: a picture shared by several screens, a preview of the
 * next feature and a hand over a building. They change only when their owner calls them.
 */
#include "features/home/hud/hud_widgets.h"

#include "data/localisation.h"
#include "data/tables/FeatureTips.h"
#include "engine/draw/collider.h"
#include "engine/scene/type.h"
#include "features/home/buildings/scene_marker.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;

COMPONENT(features::WidgetNewFeaturePreview, engine::Component)
COMPONENT(features::WidgetHomeHand, engine::Component)
COMPONENT(features::MainQuestTip, engine::Component)

void Backdrop::Show(const engine::Template& prefab) {
  // Counts the screens that want the picture: after Show, Show, Close the count is 1 and it stays;
  // the second Close takes it away.
  if (mCount++ > 0) return;
  // It lies just below the view that has asked for it.
  const auto views = ViewManager::GetAllViews();
  if (views.empty()) return;
  engine::Object& view = views.back()->GetObject();
  mTween = &prefab.Make<engine::PlayTween>(view.Parent());
  mTween->GetObject().SetChildIndex(view.ChildIndex());
  mTween->Play(100);
}

void Backdrop::Close() {
  if (mCount == 0 || --mCount > 0 || !mTween) return;
  // mTween is emptied before the fade, so Find returns null and a new Show can build its own
  // picture while this one fades out.
  engine::PlayTween* tween = std::exchange(mTween, {}).Get();
  tween->Play(200);
  tween->finished.Once(tween, [tween] { tween->GetObject().Destroy(); });
}

void WidgetNewFeaturePreview::UpdateInfo() {
  // The first row that is still locked wins. A row that asks for level 30 or VIP 4 is skipped at
  // level 12 with VIP 4, but shown with VIP 3.
  for (const auto& [id, row] : data::FeatureTipsCsvData::Data) {
    const bool reached = row.FeatureUnlockType_1 == "level" ? GameData::Player.Level >= row.Condition_1
                                                            : GameData::IsPassLevel(row.Condition_1);
    if (reached ||
        (row.Condition_2 != 0 && row.FeatureUnlockType_2 == "vip" && GameData::Player.VIP >= row.Condition_2))
      continue;
    labelFeatureName->text = Loc::Str(row.FeatureDesc);
    labelFeatureTip->text = Loc::Str(row.UnlockDesc, row.UnlockDesc_Param);
    return Show(true);
  }
  Show(false);
}

void WidgetHomeHand::Show(engine::Object& target) {
  SceneMarker& marker = *Get<SceneMarker>();
  marker.target = &target;
  marker.zooms = false;
  // Lifts the hand by half the box's height, 60 for a size of 121. Without a box the marker keeps
  // its previous offset.
  if (const auto* box = target.Get<engine::BoxCollider>()) marker.offset = {0, int(box->size.y) / 2, 0};
  GetObject().SetActive(true);
}

}  // namespace features
