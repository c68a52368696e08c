// What the pages of the inn share.
#pragma once
#include "engine/draw/particles.h"
#include "engine/scene/routine.h"
#include "engine/scene/type.h"
#include "engine/widgets/play_tween.h"
#include "ui/view.h"

namespace features {

// The screen shows one page at a time. A page never opens another: it raises an event, and the screen decides.
class ExplorePage : public engine::Component {
 public:
  engine::Ref<engine::PlayTween> FIELD(widgetPlayTween);
  int FIELD(openGroup, 500), FIELD(closeGroup, 600);

  bool isActive() const { return GetObject().Active(); }
  virtual void UpdateInfo() {}  // shows the player's current balances of what the page costs
  // Shows what the player has got here and not yet been told. The screen waits for it before it closes the page.
  virtual engine::Routine<> TellNews() { co_return; }
  // Ends whatever the page waits for, plays its closing tweens and hides it.
  void Close();

 protected:
  void Appear();  // shows the page, with input locked until its opening tweens have ended
  // Runs `action`, unless an earlier action is still running or waits for the player's answer.
  void RunAlone(engine::AnyRoutine action);
  // True when the player has a ticket and may still dig today. Otherwise he is told why not.
  static bool MayDig();
  static void Tell(const std::string& text);

 private:
  engine::Routine<> Disappear();

  engine::RoutineRef mAction;
};

// The chest of the dig and the five of the spar draw, which differ in the colours of their template.
class ExploreChest : public engine::Component {
 public:
  PART(engine::Object, shut, open);

  void SetOpen(bool isOpen);
};

namespace explore {

engine::Routine<> PlayLocked(engine::Ref<engine::PlayTween> player, int group);
// Shows the popup of a hero who joins, and ends when it is closed. `pennants` above 0: the player had the hero already,
// and gets so many of his pennants instead.
engine::Routine<> PresentHero(int hero, int pennants);
void HideWhileOpen(engine::Object* effect, ui::View* view);  // either may be null

}  // namespace explore

}  // namespace features
