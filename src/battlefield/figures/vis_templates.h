#pragma once
#include <string>

namespace battle {
class BattleObject;
}

namespace battlefield {

// Return the template of a view, as the tables name it. The build writes these from the families in Prefab/Figures/.
std::string TemplateOfUnit(int rid);  // a row of Characters, Heroes or Boss
std::string TemplateOfTower(int rid);
std::string TemplateOf(const battle::BattleObject& object);

}  // namespace battlefield
