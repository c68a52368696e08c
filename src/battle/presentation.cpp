#include "battle/presentation.h"

namespace battle {

// Never reset, so that a name kept from an earlier battle cannot mean something in this one.
static int NextName() {
  static int last = 0;
  return ++last;
}

EffectId PlayEffect(cue::Effect effect) {
  if (effect.rid < 1) return EffectId::None;
  effect.id = EffectId(NextName());
  Show(effect);
  return effect.id;
}

TextId ShowText(cue::Text text) {
  text.id = TextId(NextName());
  Show(text);
  return text.id;
}

ModelId ShowModel(cue::Model model) {
  model.id = ModelId(NextName());
  Show(model);
  return model.id;
}

}  // namespace battle
