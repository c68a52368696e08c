// An object that the player drags to another place. Meanwhile it is drawn under the finger, above everything, and its
// own place stays empty.
#pragma once
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace engine {

class DragItem : public Touchable {
 public:
  // The movement that starts a drag. Other movements are left to the list around the object.
  enum class Lift { Any, Sideways, Upright, Held };
  BOOST_DESCRIBE_NESTED_ENUM(Lift, Any, Sideways, Upright, Held)

  Lift lift = Lift::Any;
  bool interactable = true;

  // Raised in this order.
  Handlers<> cloned;  // lifted from its place
  Handlers<> started;
  Handlers<> ended;
  Handlers<Object*> released;  // over what: the uppermost touchable object there, or null

  // A handler of `released` calls StayAway() to hide the object until ComeBack(), while a server decides. Otherwise the
  // object is back in its place at once.
  void StayAway();
  void ComeBack();

  bool TakesDrag(const Press& press) override;
  void OnDragStart(const Press& press) override;
  void OnDrag(const Press& press) override;
  void OnDragEnd(const Press& press) override;
  bool TakesHold() override { return interactable && lift == Lift::Held; }
  void OnHold(bool held) override;
  void Hidden() override;

 private:
  void Drop(Object* surface);
  Widget& Carrier();

  bool mCarried = false, mHeld = false, mAway = false;
  float mAlpha = 1;  // before it stayed away
};

}  // namespace engine
