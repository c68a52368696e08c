// Lines of a name and a number, and the lists of them that describe a hero and his troop.
#pragma once
#include <string>
#include <vector>

#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "state/heroes/hero_data.h"

namespace features {

struct AttributeLine {
  std::string name, value;
  std::string old;  // for rows that compare
  bool isMain = false;
};
using AttributeLines = std::vector<AttributeLine>;

// Command, strength and intelligence, with the one that his type rests on marked. Throws for an unknown type.
AttributeLines MainAttributes(const state::HeroData& hero);
AttributeLines HeroAttributes(const state::HeroData& hero);  // those three, then all that a battle takes
AttributeLines TroopAttributes(const state::CharacterData& troop);
// Returns `after`, with the values of `before` as the old ones. Both lists must have the same lines.
AttributeLines Compared(const AttributeLines& before, AttributeLines after);

inline const engine::Colour MainAttributeColour = *engine::Colour::Parse("#F3742F");

// Widget/Hero/AttributeRow and ChangeRow.
class WidgetAttributeRow : public engine::Component {
 public:
  PART(engine::Label, labelName, labelValue);
  OPTIONAL_PART(engine::Label, labelOld);

  // The rows pop up one after another when their template has tweens of group 700.
  static void Fill(engine::List& list, const AttributeLines& lines, float delay = 0);
};

}  // namespace features
