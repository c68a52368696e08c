/*
 * Proposes random names and checks the one that the player confirms. The confirm button and the
 * submit of the text field lead to the same routine, which runs the local check first and asks the
 * server only when that finds nothing. A fault from either side ends up in the same label, and the
 * view closes only after the server has accepted the name.
 */
#include "features/profile/set_name.h"

#include "app/services/analytics.h"
#include "core/forbid_words.h"
#include "core/utf16.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/NameBase_CN.h"
#include "data/tables/NameBase_CNT.h"
#include "engine/base/random.h"
#include "proto/player.sproto.h"
#include "state/ask.h"

namespace features {

using data::Loc;
using data::NameBase_CNCsvData;
using engine::Random;
using namespace data::ERId;

VIEW(features::ViewSetName, ui::View, "View/ViewSetName")

namespace {

const std::string& Any(const std::vector<std::string>& names) {
  // The lists must not be empty: at() throws then, whatever index is drawn.
  return names.at(size_t(Random::Int(0, int(names.size()))));
}

template <class Names>
std::string MakeName(const Names& names, bool chinese) {
  // One draw serves both halves of the name, so that the surname and the given name come from
  // lists of the same sex. The other style has a single surname list for both.
  const bool male = Random::Int(0, 2) == 1;
  if (chinese) {
    const std::string& surname = Any(male ? names.CHMaleSurname : names.CHFemaleSurname);
    return surname + Any(male ? names.CHMaleName : names.CHFemaleName);
  }
  const std::string& surname = Any(names.EASurname);
  return surname + "·" + Any(male ? names.EAMaleName : names.EAFemaleName);
}

}  // namespace

void ViewSetName::OnStart() {
  buttonRandom->click.Set(this, &ViewSetName::RandomCreatName);
  buttonConfirm->click.Set(this, &ViewSetName::OnTapConfirm);
  inputName->submitted.Set(this, &ViewSetName::OnTapConfirm);
  inputName->changed.Set(this, [this] { labelFeelback->text = ""; });
  // Must be set before the first proposal, which reads it and then flips it. In any language but
  // English the first name is therefore Chinese, the second is not, and so on in turn.
  isCH = data::LocalizationMgr::CurrentLanguage() != data::Language::EN;
  RandomCreatName();
}

void ViewSetName::RandomCreatName() {
  // Only the traditional language draws from the CNT table; the others, English included, use the
  // CN one.
  const bool traditional = data::LocalizationMgr::CurrentLanguage() == data::Language::CNT;
  inputName->SetText(traditional ? MakeName(data::NameBase_CNTCsvData::At(SURNAME_NAME_CNT), isCH)
                                 : MakeName(NameBase_CNCsvData::At(SURNAME_NAME_CN), isCH));
  isCH = !isCH;
}

int ViewSetName::Fault(const std::string& name) {
  // Counts UTF-16 units, not bytes: a common Chinese character counts as 1, one beyond the basic
  // plane as 2. Both limits come from the CN row, whatever the language.
  const int length = int(core::Utf16Length(name));
  if (name.empty()) return LOC_NAME_LIMIT_EMPTY;
  if (name.find_first_of(" |?/:*\"\\<>$@%&^!#") != name.npos) return LOC_NAME_LIMIT_ILLEGAL;
  if (length > NameBase_CNCsvData::MAX_LENGTH(SURNAME_NAME_CN)) return LOC_NAME_LIMIT_EXCEED;
  if (length < NameBase_CNCsvData::LOWEST_LENGTH(SURNAME_NAME_CN)) return LOC_NAME_LIMIT_LOWEST;
  return core::ForbidWordsManager::CheckWord(name) ? LOC_NAME_LIMIT_ILLEGAL : 0;
}

engine::Routine<> ViewSetName::OnTapConfirm() {
  const std::string name = inputName->GetText();
  if (const int fault = Fault(name)) co_return ShowLabelFeelBack(fault);
  const auto answer = co_await state::Ask<state::wire::PlayerChangeName>({.name = name}, name);
  if (!answer) co_return;
  // An answer without ok is reported as a name that exists already. The view stays open, so
  // another name can be tried.
  if (!answer->ok) co_return ShowLabelFeelBack(LOC_NAME_LIMIT_EXISTENCE);
  app::AnalyticsMgr::MissionCompleted(app::AnalyticsMissionType::ChangeName);
  Close();
}

void ViewSetName::ShowLabelFeelBack(int text) {
  labelFeelback->text = Loc::Str(text);
  feedbackPlayer->Play();
}

}  // namespace features
