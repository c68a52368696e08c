#include "battle/actions/action.h"

namespace battle {

void Action::Enter() {
  mDownQueue.Clear();
  mUpQueue.Clear();
  if (mCurrentAction) mCurrentAction->Enter();
}

void Action::Exit() {
  mIsExited = true;
  if (mCurrentAction) mCurrentAction->Exit();
}

void Action::Pending() {
  for (Action* action = this; action; action = action->mCurrentAction) action->OnPending();
}

void Action::Resume() {
  for (Action* action = this; action; action = action->mCurrentAction) action->OnResume();
}

int Action::CalculateDeep() const { return 1 + (mCurrentAction ? mCurrentAction->CalculateDeep() : 0); }

// Both loops empty the queue of an action and then go on with that action's own child, even if a handler has just
// replaced the action itself. So all events are heard that several levels send in the same step.
void Action::DeliverEvents() {
  for (Action* level = this; level; level = level->mCurrentAction)
    while (!level->mDownQueue.IsEmpty()) level->Deliver(level->mDownQueue.Pop(), &Action::mCurrentAction);

  for (Action* level = this; level; level = level->mCurrentAction) {
    while (!level->mUpQueue.IsEmpty()) {
      const ActionEvent event = level->mUpQueue.Pop();
      if (level->mParentAction) level->mParentAction->Deliver(event, &Action::mParentAction);
    }
  }
}

// Passes the event to this action and to those that the link `next` leads to, until one uses it.
void Action::Deliver(ActionEvent event, Action* Action::* next) {
  for (Action* action = this; action && !event.IsExpire(); action = action->*next)
    if (action->mIsEntered && !action->mIsExited) action->HandleActionEvent(event);
}

void Action::ChangeChild(Action& child) {
  if (mCurrentAction) mCurrentAction->Exit();
  mPreAction = mCurrentAction;
  mCurrentAction = &child;
  child.Enter();
}

void Action::ExitChild() {
  if (mCurrentAction) mCurrentAction->Exit();
  mCurrentAction = nullptr;
}

}  // namespace battle
