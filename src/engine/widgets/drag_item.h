// Something that is carried to another place. While it is carried it is drawn under the finger, above everything, and
// its own place stays empty.
#pragma once
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace engine {

class DragItem : public Touchable {
 public:
  // Which movement lifts it; others are left to the list around it.
  enum class Lift { Any, Sideways, Upright, Held };
  BOOST_DESCRIBE_NESTED_ENUM(Lift, Any, Sideways, Upright, Held)

  Lift lift = Lift::Any;
  bool interactable = true;

  // In this order.
  Handlers<> cloned;  // lifted from its place
  Handlers<> started;
  Handlers<> ended;
  Handlers<Object*> released;  // over what: the uppermost touchable object there, or null

  // Called in `released`: stays out of sight until ComeBack(), for as long as a server decides. Otherwise it is back in
  // its place at once.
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
