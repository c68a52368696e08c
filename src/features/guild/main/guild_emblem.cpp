/*
 * Draws guild arms and lets one be picked. The picker fills its list from the table, and a tapped
 * icon calls Choose(), which stores the id and updates the preview.
 */
#include "features/guild/main/guild_emblem.h"

#include "data/tables/GuildHeadportrait.h"
#include "ui/items/icons.h"

namespace features {

COMPONENT(features::WidgetGuildEmblem, engine::Component)
COMPONENT(features::WidgetGuildIcon, engine::Component)
COMPONENT(features::WidgetGuildIconPicker, engine::Component)

void WidgetGuildEmblem::SetInfo(int flag) { spriteIcon->name = ui::UIHelper::GetGuildIcon(flag); }

void WidgetGuildIcon::SetInfo(int id, engine::Callback<int> toggleChange) {
  mIconId = id;
  spriteIcon->name = ui::UIHelper::GetGuildIcon(id);
  toggleIcon->changed.Set(this, [id, toggleChange](bool on) {
    // A toggle reports being turned off as well; passing that on would choose the icon just left.
    if (on) toggleChange(id);
  });
}

void WidgetGuildIconPicker::SetInfo(int chosen) {
  const auto& emblems = data::GuildHeadportraitCsvData::RecordIdValue;
  // The icons are created once; later calls only move the choice.
  if (gridIcon->Rows<WidgetGuildIcon>().empty())
    gridIcon->Fill<WidgetGuildIcon>(emblems, [this](WidgetGuildIcon& icon, const auto& entry) {
      const auto& [id, name] = entry;
      icon.SetInfo(id, {this, &WidgetGuildIconPicker::Choose});
    });
  // An id without a row becomes GUILD_1. Choose() runs before the loop, which compares with the
  // stored id.
  Choose(emblems.contains(chosen) ? chosen : data::ERId::GUILD_1);
  for (WidgetGuildIcon* icon : gridIcon->Rows<WidgetGuildIcon>()) icon->toggleIcon->SetOn(icon->Id() == mGuildIconId);
}

void WidgetGuildIconPicker::Choose(int id) {
  mGuildIconId = id;
  preview->SetInfo(id);
}

}  // namespace features
