/*
 * Draws pictures by a plan instead of checking anything. The environment variable PLAN must name a
 * text file with one order on each line, carried out from top to bottom: set the ground and
 * camera, place units, run the battle, take a shot. An order is a word, for shot and ui a name,
 * and then up to six numbers whose meaning depends on the word. Numbers left out stay 0.
 */
#include <fstream>
#include "battlefield/bars/health_bar.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/ground/battle_ground.h"
#include "battlefield/ground/vis_battle_map.h"
#include "tests/battlefield/figures/stage_test.h"
#include "tests/ui/pictures.h"
#include "battle/towers/tower.h"
namespace battlefield {
using Look = Staged<ui::PictureTest>;
TEST_F(Look, Plan) {
  std::ifstream in(getenv("PLAN")); std::string line; engine::Ref<engine::Object> world;
  using battle::Side; battle::Unit* last=nullptr;
  while (std::getline(in, line)) {
    std::istringstream w(line); std::string op; w >> op; float a=0,b=0,c=0,d=0,e=0,f=0; std::string name;
    if (op=="shot"||op=="ui") w>>name;
    // For orders that place something, a first number of 1 means the player's side and any other
    // the opponent's.
    w>>a>>b>>c>>d>>e>>f; auto side = a==1?Side::Player:Side::Ai;
    if (op=="ground") { if (world) world->DestroyNow(); world=&engine::Templates::Make(BattleGround::TemplateOf(a)); world->tag="MapScene"; }
    if (op=="cam") camera->Orbit({a,0,b},c,d,e);
    if (op=="new") { field.reset(); field.emplace(1,200,96); stage->OnInitMap(); }
    if (op=="troop") field->AddTroop(side,b,c,{int(d),int(e)},f);
    if (op=="unit") last=&field->AddUnit(side,b,{int(c),int(d)});
    if (op=="tower") field->AddTower(side,b,{int(c),int(d)});
    if (op=="fight") { for (auto* o: battle::BattleObjectManager::Find(battle::ETeamSide::All)) o->InitHealthBar(); stage->OnStartBattle(); field->Fight(); }
    if (op=="play") { Play(a); stage->OnStepped(1); field->ClearCues(); }
    if (op=="wait") Wait(a);
    // Needs a "unit" order since the latest "new", whose unit it uses.
    if (op=="cast") battle::Show(battle::cue::CastStrip{last,"TXT_BearRoar_",0.6f});
    if (op=="dark") stage->OnStartSkillTime();
    if (op=="light") stage->OnEndSkillTime();
    if (op=="border") stage->Map().DisplayMapBroad();
    if (op=="shot") { Step(); engine::Renderer::Screenshot("/tmp/FIGURES/"+name+".png"); printf("%s calls %d tri %d\n",name.c_str(),engine::Renderer::drawCalls,engine::Renderer::triangles); }
  }
}
}
