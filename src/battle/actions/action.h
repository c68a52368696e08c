// Every behaviour of a unit, a tower or a group is an action. Its owner holds one root action; each action may hold one
// child, so they form a chain. A parent decides by replacing its child, and the leaf does the work:
//
//   class GuardAction : public UnitAction {
//    public:
//     using UnitAction::UnitAction;
//     void Enter() override {
//       UnitAction::Enter();
//       ChangeAction(Make<UnitIdleAction>(mUnit, 2, this));
//     }
//
//    protected:
//     void HandleActionEvent(ActionEvent& event) override {
//       if (event.Is<UEActionComplete>()) ChangeAction(Make<UnitIdleAction>(mUnit, 1, this));
//     }
//   };
//
// An action never removes itself: it reports upwards and waits to be replaced. Overrides of Enter, Exit and
// ActionUpdate call the base, which goes on to the child. Actions are made with Make(), so one that is replaced while
// its own code runs stays valid.
#pragma once
#include <string>

#include "battle/actions/action_event.h"
#include "battle/battle_memory.h"

namespace battle {

class StateWalk;
class Unit;
class UnitGroup;

// The rules of a chain, whoever owns it. Derive from UnitAction, UnitGroupAction or another ChainAction.
class Action {
 public:
  // Called when the action becomes active. Drops the events that are queued for it.
  virtual void Enter();
  // Called when the action is replaced. An exited action handles no events any more, even if it is entered again.
  virtual void Exit();
  // Takes one battle step of a root action: delivers the queued events, then calls ActionUpdate. So an event that
  // ActionUpdate sends is handled in the next step.
  void Update() {
    if (HasEventsInChain()) DeliverEvents();
    ActionUpdate();
  }
  // True once an action that ends by itself, such as a skill cast, is over.
  virtual bool IsEnd() const { return false; }

  // The owner calls these when it suspends the chain and when it goes on with it. They only call OnPending and OnResume
  // of this action and of all below it.
  void Pending();
  void Resume();

  // Sends an event to this action and then down its chain. An action misses the events that are delivered before its
  // first ActionUpdate.
  void SendActionEvent(const ActionEvent& event) { mDownQueue.Push(event); }
  // Sends an event to the parent, the grandparent and so on. An event without a source gets this action as its source.
  void SendActionEventUpwards(ActionEvent event) {
    if (!event.sourceAction) event.sourceAction = this;
    mUpQueue.Push(event);
  }

  // Whether the child is of that class or of one derived from it. Too slow for every unit in every step.
  template <class ActionClass>
  bool CurrentActionIs() const {
    return dynamic_cast<const ActionClass*>(mCurrentAction) != nullptr;
  }
  int CalculateDeep() const;  // the actions from this one to the leaf
  bool IsExited() const { return mIsExited; }
  virtual std::string DebugInfo() const { return {}; }  // for the developers' panels
  void WalkChain(StateWalk& walk) const {
    for (const Action* action = this; action; action = action->mCurrentAction) action->Walk(walk);
  }

 protected:
  explicit Action(Action* parent) : mParentAction(parent) {}
  ~Action() = default;  // not virtual: most actions then need no destruction at all

  virtual void ActionUpdate() {
    mIsEntered = true;
    if (mCurrentAction) mCurrentAction->ActionUpdate();
  }
  virtual void HandleActionEvent(ActionEvent&) {}
  virtual void OnPending() {}
  virtual void OnResume() {}
  // Lists this action's own timers and phases, not its child's.
  virtual void Walk(StateWalk&) const {}

 private:
  template <class>
  friend class ChainAction;

  bool HasEventsInChain() const {
    for (const Action* action = this; action; action = action->mCurrentAction)
      if (!action->mDownQueue.IsEmpty() || !action->mUpQueue.IsEmpty()) return true;
    return false;
  }
  void DeliverEvents();
  void Deliver(ActionEvent event, Action* Action::* next);
  void ChangeChild(Action& child);
  void ExitChild();

  Action* mCurrentAction = nullptr;
  EventQueue mDownQueue;
  EventQueue mUpQueue;
  Action* mParentAction;
  Action* mPreAction = nullptr;
  bool mIsEntered = false;
  bool mIsExited = false;
};

// Gives a chain its types, so that only actions of one kind of owner can be linked:
//
//   class TowerAction : public ChainAction<TowerAction> { ... };
template <class Link>
class ChainAction : public Action {
 public:
  Link* CurrentAction() const { return static_cast<Link*>(mCurrentAction); }
  Link* ParentAction() const { return static_cast<Link*>(mParentAction); }
  // The child that the last ChangeAction replaced; null when there was none.
  Link* PreAction() const { return static_cast<Link*>(mPreAction); }

  // Exits the child, if there is one, and enters the new one, which must not be null.
  void ChangeAction(Link* newAction) { ChangeChild(*newAction); }
  void ExitCurrentAction() { ExitChild(); }

 protected:
  explicit ChainAction(Link* parent) : Action(parent) {}
  ~ChainAction() = default;
};

class UnitAction : public ChainAction<UnitAction> {
 public:
  explicit UnitAction(Unit& unit, UnitAction* parent = nullptr) : ChainAction(parent), mUnit(unit) {}
  Unit& Target() const { return mUnit; }

  // True once the command that has made this action is carried out (commands.h). Checked in every step.
  virtual bool IsCommandComplete() const { return false; }
  // True for the action that makes normal attacks. The computer decides on a cast at the enemy only during one.
  virtual bool IsStartAttack() const { return false; }

 protected:
  Unit& mUnit;
};

class UnitGroupAction : public ChainAction<UnitGroupAction> {
 public:
  explicit UnitGroupAction(UnitGroup& group, UnitGroupAction* parent = nullptr) : ChainAction(parent), mGroup(group) {}
  UnitGroup& Target() const { return mGroup; }

 protected:
  UnitGroup& mGroup;
};

// The action of a new group. It does nothing.
class DefaultUnitGroupAction final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;
};

}  // namespace battle
