// One field to type in, with the system's keyboard or input method while it has the focus. Arrow keys, Home, End,
// selection by Shift or by dragging, and the clipboard work as everywhere.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/touchable.h"

namespace engine {

class TextInput : public Touchable {
 public:
  PartRef<Label> label;         // shows the text; by default the child "label"
  PartRef<Object> placeholder;  // shown while the field is empty; by default the child "placeholder"
  int limit = 0;                // UTF-16 units; 0: any
  bool digits = false;          // takes nothing else
  bool lines = false;           // Return begins a new line instead of ending
  // Shows a dot for each character. The text is in no label, and it cannot be copied out.
  bool password = false;
  PartRef<TextInput> next;  // where Tab and Return lead
  bool stays = false;       // keeps the keyboard after Return: one line follows the other

  Handlers<> changed;    // also when code sets the text
  Handlers<> submitted;  // Return in the last field

  const std::string& GetText() const { return mText; }
  void SetText(std::string text);
  int64_t Number() const;  // 0 when it is none

  void Focus();
  void Leave();  // what an input method has not finished counts as typed
  static TextInput* Focused() { return sFocused.Get(); }

  void Created() override;
  void LateUpdate() override;
  void Hidden() override { Leave(); }
  void OnPress(const Press& press) override;
  bool TakesDrag(const Press&) override { return Focused() == this; }
  void OnDrag(const Press& press) override;
  void OnClick(const Press&) override { Focus(); }
  bool Clips() const override { return true; }

 private:
  friend struct Interface;
  friend class TextMarks;
  struct Keys;  // hears the keyboard for the field that has the focus

  void Type(std::string_view words);
  void Compose(const std::string& words);
  void Take(Key key);
  std::string Copied() const;
  std::string Fitting(std::string_view words, size_t from, size_t to) const;
  void Replace(size_t from, size_t to, std::string_view words);
  void Select(size_t caret, bool keepsStart);
  size_t PlaceAt(const Press& press);
  void Refresh();                   // the label, the placeholder and what is scrolled out of sight
  int ShownAt(size_t place) const;  // characters before it in the label

  std::string mText, mComposing;
  size_t mCaret = 0, mStart = 0;  // bytes; between them lies the selection
  double mMoved = 0;              // when the caret moved last: it blinks from there
  float mScroll = 0;              // how far the label is moved to keep the caret in sight
  static inline Ref<TextInput> sFocused;
};

}  // namespace engine
