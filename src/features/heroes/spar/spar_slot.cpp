/*
 * Draws one slot as locked, empty or filled, with the attributes of its spar as text, and shows by
 * one of three objects how far slots are filled.
 */
#include "features/heroes/spar/spar_slot.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "ui/sound/sfx_manager.h"

namespace features {

COMPONENT(features::WidgetSparRefiningItem, engine::Component)
COMPONENT(features::WidgetSparRefiningSlotProgress, engine::Component)

void WidgetSparRefiningItem::SetInfo(int index, SparPtr spar) {
  mIndex = index;
  mSpar = std::move(spar);
  labelLimit->text = data::Loc::Str(data::ERId::LOC_LEVEL_UNLOCK, spar::SlotUnlockLevel(index));
  limit->SetActive(!Unlock());
  empty->SetActive(Unlock() && !mSpar);
  widgetSparItemInfo->Show(mSpar != nullptr);
  DragOver();
  labelAttributes->text.clear();
  // The text is already cleared, so an emptied slot does not keep the lines of its last spar.
  if (!mSpar) return;
  widgetSparItemInfo->SetInfo(*mSpar, true);
  std::string& lines = labelAttributes->text;
  // The line break goes before each attribute but the first, so none is left at the end.
  for (const SparAttribute& attribute : AttributesOf(*mSpar))
    lines += fmt::format("{}{} +{}", lines.empty() ? "" : "\n", attribute.name, attribute.value);
}

void WidgetSparRefiningItem::PlayParticleDragEnd() {
  particleDragEnd->Play();
  ui::SFXManager::Instance().Play(data::ERId::SFX_SPAR_EQUIPED);
}

void WidgetSparRefiningSlotProgress::SetValue(bool filled, bool allFilled) {
  // Expects allFilled only together with filled; then exactly one of the three objects shows.
  basic->SetActive(!filled);
  hightLight->SetActive(filled && !allFilled);
  full->SetActive(allFilled);
}

}  // namespace features
