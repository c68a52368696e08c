/*
 * Lets the player type a name or take a random one, and asks the server to accept it. OnStart
 * fills in a first proposal; the confirm button and submitting the text both lead to OnTapConfirm.
 * A name must pass Fault before it is sent. The view closes once the server accepts it, and a
 * refusal leaves it open for another try.
 */
#include "app/set_name.h"

#include "app/analytics.h"
#include "core/forbid_words.h"
#include "core/utf16.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/NameBase_CN.h"
#include "data/tables/NameBase_CNT.h"
#include "engine/base/random.h"
#include "net/game_client.h"
#include "state/game_data.h"
#include "ui/boxes/system_msg_box.h"

namespace app {

using data::Loc;
using data::NameBase_CNCsvData;
using engine::Random;
using namespace data::ERId;

COMPONENT(app::ViewSetName, ui::View, (inputName, labelFeelback, feedbackPlayer, buttonRandom, buttonConfirm))
VIEW(app::ViewSetName, "View/ViewSetName")

namespace {

const std::string& Any(const std::vector<std::string>& names) {
  return names.at(size_t(Random::Int(0, int(names.size()))));
}

template <class Names>
std::string MakeName(const Names& names, bool chinese) {
  // One draw decides both parts, so a male surname never gets a given name from the female list.
  // The other style has one list of surnames for both.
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
  buttonRandom->click.Set({this, &ViewSetName::RandomCreatName});
  buttonConfirm->click.Set({this, &ViewSetName::OnTapConfirm});
  inputName->submitted.Set({this, &ViewSetName::OnTapConfirm});
  labelFeelback->text = "";
  RandomCreatName();
}

void ViewSetName::RandomCreatName() {
  const bool traditional = data::LocalizationMgr::CurrentLanguage() == data::Language::CNT;
  inputName->SetText(traditional ? MakeName(data::NameBase_CNTCsvData::At(SURNAME_NAME_CNT), isCH)
                                 : MakeName(NameBase_CNCsvData::At(SURNAME_NAME_CN), isCH));
  // Proposals alternate: the first has the form with the dot, the second is Chinese, and so on.
  isCH = !isCH;
}

int ViewSetName::Fault(const std::string& name) {
  // The limits apply to UTF-16 units, not bytes: the "·" of a proposal is two bytes in UTF-8 but
  // counts as one.
  const int length = int(core::Utf16Length(name));
  // Tested before the lowest length, so that an empty name gets its own text.
  if (name.empty()) return LOC_NAME_LIMIT_EMPTY;
  // The search goes byte by byte. That works for UTF-8, because all the listed characters are
  // ASCII and no part of a longer character equals one of them. The space is refused, too.
  if (name.find_first_of(" |?/:*\"\\<>$@%&^!#") != name.npos) return LOC_NAME_LIMIT_ILLEGAL;
  if (length > NameBase_CNCsvData::MAX_LENGTH(SURNAME_NAME_CN)) return LOC_NAME_LIMIT_EXCEED;
  if (length < NameBase_CNCsvData::LOWEST_LENGTH(SURNAME_NAME_CN)) return LOC_NAME_LIMIT_LOWEST;
  return core::ForbidWordsManager::CheckWord(name) ? LOC_NAME_LIMIT_ILLEGAL : 0;
}

void ViewSetName::OnTapConfirm() {
  using Call = QuillornSprotoType::PlayerChangeName;
  const std::string name = inputName->GetText();
  if (const int fault = Fault(name)) return ShowLabelFeelBack(fault);
  // Keeps a copy of the name that was sent, since the player may edit the input before the answer
  // comes.
  const auto answered = [this, name](const Call::response& response) {
    if (response.HasError()) return ui::SystemMsgBox::ShowServerError(*response.error);
    if (!response.ok) return ShowLabelFeelBack(LOC_NAME_LIMIT_EXISTENCE);
    AnalyticsMgr::MissionCompleted(AnalyticsMissionType::ChangeName);
    state::GameData::Update(response, name);
    Close();
  };
  net::GameClient::Instance().Send<Call>({.name = name}, {this, answered});
}

void ViewSetName::ShowLabelFeelBack(int text) {
  labelFeelback->text = Loc::Str(text);
  feedbackPlayer->Play();
}

}  // namespace app
