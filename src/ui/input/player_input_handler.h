// Touches that hit no widget: the world behind the interface. One handler at a time receives them; the scene says
// which, by its kind. Handlers of battles, the home base and tools come from the rooms above, each from its own file:
//
//   static const bool known = PlayerInputHandler::Provide<HomeInputOperatorHandler>(EInputOperatorHandlerKind::Home);
//   PlayerInputHandler::Instance().ChangeHandler(EInputOperatorHandlerKind::Home);
#pragma once
#include "engine/scene/singleton.h"
#include "engine/widgets/touchable.h"

namespace ui {

enum class EInputOperatorHandlerKind {
  None = 0,
  Battle = 1,
  BattlePreparation = 2,
  AiPlayground = 3,
  Home = 4,
  EffectEditor = 5,
  TutorialBattlePreparation = 6,
  TutorialBattle = 7,
};

// One gesture under way: a pan, a pinch, a path being drawn. Made when it begins, dropped when the handler takes
// another.
class IInputOperator {
 public:
  virtual ~IInputOperator() = default;
  virtual void OnDrag(int /*fingerId*/, engine::Vec2 /*deltaPos*/) {}
  virtual void OnPressDown(int /*fingerId*/) {}
  virtual void OnPressUp(int /*fingerId*/) {}
  virtual void OnClick(int /*fingerId*/) {}
  virtual void Update() {}
  virtual void OnStationary(int /*fingerId*/) {}
  void OnDragStart(int /*fingerId*/) {}
};
using VoidOperator = IInputOperator;  // no gesture

// Picks the current gesture by the number of fingers, and forwards the touch events to it. Positions are screen points
// from the lower left; `touchCount` are the fingers and buttons held, on a release with the one that is lifted.
class IInputOperatorHandler {
 public:
  virtual ~IInputOperatorHandler() = default;
  virtual void OnClick(int /*fingerId*/, engine::Vec2 /*screenPos*/, int /*touchCount*/) {}
  virtual void OnPressDown(int /*fingerId*/, engine::Vec2 /*screenPos*/, int /*touchCount*/) {}
  virtual void OnPressUp(int /*fingerId*/, engine::Vec2 /*screenPos*/, int /*touchCount*/) {}
  virtual void OnStationary(int /*fingerId*/, engine::Vec2 /*screenPos*/, int /*touchCount*/) {}  // nothing sends it
  virtual void OnDragStart(int /*fingerId*/, engine::Vec2 /*screenPos*/, int /*touchCount*/) {}
  virtual void OnDrag(int /*fingerId*/, engine::Vec2 /*screenPos*/, engine::Vec2 /*deltaPos*/, int /*touchCount*/) {}
  virtual void OnScroll(float /*delta*/) {}
  virtual void Update() {}  // each frame in which it hears of touches
  virtual void Forget() {}  // each frame in which it does not: a gesture begins anew from where the fingers are then
  virtual void Enter() {}
  virtual void Leave() {}

 protected:
  std::unique_ptr<IInputOperator> _currentOperator = std::make_unique<VoidOperator>();
};
using EmptyMapOperatorTranslator = IInputOperatorHandler;  // keeps input out of the world

class PlayerInputHandler : public engine::Singleton<PlayerInputHandler> {
 public:
  static constexpr int ControllerTouch = -100;  // the touch id of a game controller

  bool FIELD(isActive, true);  // while false, only the start of a controller's drag reaches the handler
  std::shared_ptr<IInputOperatorHandler> handler;  // null before Init() and after Deinit()

  void Init();  // installs the empty handler, without calling Leave() on the old one
  void Deinit();
  // Makes a new handler each time, also of the same kind, so a gesture in progress ends without its release.
  void ChangeHandler(EInputOperatorHandlerKind kind);
  void OnEmptyClick();  // calls Leave() on the handler, and keeps it

  template <class Handler>
  static bool Provide(EInputOperatorHandlerKind kind) {
    Makers()[int(kind)] = [] { return std::make_shared<Handler>(); };
    return true;
  }

  void Created() override;
  void Update() override;

 private:
  using Maker = std::function<std::shared_ptr<IInputOperatorHandler>()>;
  static std::map<int, Maker>& Makers();
};

}  // namespace ui
