// Rules for the sheets' columns, on which the game's code relies when it reads them. Other columns have none.
#pragma once
#include <string_view>

// Cells that name a file: it must stand at folder + cell, with any extension.
struct FileColumn {
  std::string_view table, column, folder;
};
inline constexpr std::string_view DialogLines = "DialogLines";  // stands for every sheet of the folder Dialog
inline constexpr FileColumn FileColumns[] = {
    {"BGM", "ClipName", "BGM/"},
    {"BattleText", "PrefabName", "Prefab/InGameHud/BattleText/"},
    {"BossType", "PrefabName", "Prefab/Characters/"},
    {"Characters", "Prefab3dName", "Prefab/Characters/Model/"},
    {"Characters", "PrefabName", "Prefab/Characters/"},
    {"CorpsBattle", "JammingRule", "Map/JammingRule/"},
    {"Cutscene", "PrefabName", "Prefab/Cutscene/"},
    {"Dialog", "DialogDataFile", "Dialog/"},
    {"DialogActor", "Portrait", "Portrait/"},
    {DialogLines, "Background", "DialogueBG/"},
    {"Effects", "Prefab", "Prefab/Effects/"},
    {"Heroes", "Prefab3d", "Prefab/Heroes/Model/"},
    {"Heroes", "PrefabName", "Prefab/Heroes/"},
    {"Heroes", "UISpriteAdsName", "Portrait/"},
    {"Heroes", "UISpriteCutinName", "HeroCutIn/"},
    {"Heroes", "UISpritePoseName", "Portrait/"},
    {"MapLevel", "MapFileName", "Map/BattleMap/"},
    {"Projectiles", "PrefabName", "Prefab/Projectiles/"},
    {"QuestText", "NPC_Pose", "Portrait/"},
    {"Sfx", "Prefab", "SFX/"},
    {"Skill", "ConfigFile", "SkillConfigFiles/"},
    {"Speech", "FileName", "Speech/"},
    {"StoryMap", "MapPrefab", "Prefab/Map/"},
    {"Towers", "PrefabName", "Prefab/Towers/"},
};

// Sheets that hold words for players.
inline constexpr std::string_view TextSheets[] = {DialogLines, "LocalizationServer"};

// Cells that name a sprite.
struct SpriteColumn {
  std::string_view table, column;
};
inline constexpr SpriteColumn SpriteColumns[] = {
    {"Characters", "UISpritePose"},
    {"CorpsBattle", "UISprite"},
    {"Equipment", "UISpriteIcon"},
    {"GuildHeadportrait", "UISpriteIcon"},
    {"Heroes", "UISpriteFaceName"},
    {"Heroes", "UISpriteIconLargeName"},
    {"Heroes", "UISpriteIconName"},
    {"Item", "UISpriteIcon"},
    {"PassiveSkill", "DisableIconSprite"},
    {"PassiveSkill", "IconSprite"},
    {"PlayModeAttackOn", "UILevelCharacterIcon"},
    {"PlayerInfo", "Resource"},
    {"RunePrice", "UISprite"},
    {"Skill", "IconResName"},
    {"Spar", "AttributeIcon1"},
    {"Spar", "AttributeIcon2"},
    {"TutorialText", "CharacterSprite"},
};

// Cells that name an attribute to raise, or "None". The game ignores a bonus to an attribute that its owner does not
// have.
struct AttributeOwner {
  std::string_view name, attributes;
};
inline constexpr AttributeOwner HeroAttributes = {
    "hero",
    "HP Damage Armor Magic MagicDef CriticalHit ArmorPenetration MagicPenetration MoveSpeed CriticalDamage InitMana"};
inline constexpr AttributeOwner TroopAttributes = {"troop", "HP Damage Armor MagicDef MoveSpeed"};
struct AttributeColumns {
  std::string_view table, columns;
  AttributeOwner owner;
  bool exactCase = false;
};
inline constexpr AttributeColumns AttributeNames[] = {
    {"CorpsBreak", "CharAtt1_Type CharAtt2_Type CharAtt3_Type CharAtt4_Type CharAtt5_Type", TroopAttributes},
    {"CorpsBreak", "HeroAtt1_Type HeroAtt2_Type HeroAtt3_Type HeroAtt4_Type HeroAtt5_Type", HeroAttributes},
    {"Equipment", "Attribute1_Type Attribute2_Type", HeroAttributes, true},
    {"PassiveSkill", "Attribute1Type Attribute2Type", HeroAttributes},
    {"Spar", "Attribute1_Type Attribute2_Type", HeroAttributes},
};

// Columns whose lists the game reads in parallel: in each record the others have as many items as the first, unless the
// first is empty or just "None".
struct ParallelLists {
  std::string_view table, columns;
};
inline constexpr ParallelLists ParallelColumns[] = {
    {"Animation", "AttackFrame TotalAttackFrame"},
    {"ArenaRankReward",
     "RankingFrom RankingTo OutputItem1 OutputItem1Num OutputItem2 OutputItem2Num OutputItem3 OutputItem3Num"},
    {"ArmyTypeSkillTree", "EvolveRuneNum EvolveNormalRuneNum EvolveKnightLvRequirement"},
    {"ArmyTypeSkillTree", "UpgradeNormalRuneNum UpgradeGold"},
    {"Banquet", "BanquetHero BanquetHeroCount BanquetHeroProb"},
    {"Banquet", "EmblemNum EmblemProb"},
    {"BossType", "AttackFrame TotalAttackFrame"},
    {"Buy", "BuyNumFrom BuyNumTo BuyCurrency BuyPrice GetItem GetCount"},
    {"CharacterSkillTree", "HP Damage Armor MagicDef"},
    {"CharacterSkillTree", "HPPerlLevel DamagePerLevel ArmorPerLevel MagicDefPerLevel"},
    {"Characters", "AttackFrame TotalAttackFrame"},
    {"CorpsBreak",
     "CorpsBreakResource1 ResourceNum1 HeroLevel1 HeroAtt1_Type HeroAtt1_Num CharAtt1_Type CharAtt1_Num "
     "CorpsBreakResource2 ResourceNum2 HeroLevel2 HeroAtt2_Type HeroAtt2_Num CharAtt2_Type CharAtt2_Num "
     "CorpsBreakResource3 ResourceNum3 HeroLevel3 HeroAtt3_Type HeroAtt3_Num CharAtt3_Type CharAtt3_Num "
     "CorpsBreakResource4 ResourceNum4 HeroLevel4 HeroAtt4_Type HeroAtt4_Num CharAtt4_Type CharAtt4_Num "
     "CorpsBreakResource5 ResourceNum5 HeroLevel5 HeroAtt5_Type HeroAtt5_Num CharAtt5_Type CharAtt5_Num"},
    {"CorpsBreakCharacterAttribute", "CorpsBreak HitpointsPerBreak DamagePerBreak ArmorPerBreak MagicDefPerBreak"},
    {"CorpsBreakHeroAttribute",
     "CorpsBreak HitpointsPerBreak DamagePerBreak ArmorPerBreak MagicPerBreak MagicDefPerBreak"},
    {"DailyQuestReward", "QuestNum Reward RewardNum"},
    {"DropGroup", "ItemID ItemDropWeight ItemMinCount ItemMaxCount VipLimit"},
    {"Equipment",
     "NameKey Attribute1_Potential Attribute2_Potential Evolve_CriticalHit Evolve_ArmorPenetration "
     "Evolve_MagicPenetration Evolve_Hitpoints Evolve_Armor Evolve_Magic Evolve_MagicDef"},
    {"EquipmentMaster", "Hitpoints Damage Armor Magic MagicDef"},
    {"Feature", "Heroes LimitType LimitValue"},
    {"FightPower", "EquipmentLv EquipmentLvPower"},
    {"FightPower", "HeroLv HeroLvPower HeroEvolvePower CharacterLvPower CharacterEvolvePower"},
    {"GiftPackages", "Item ItemNum"},
    {"GoldMine", "ConditionParam ConditionIdHero Effect"},
    {"GuildSign", "OutputItem1 OutputItem1Num"},
    {"HeroEvolve", "HeroStar ItemNum1 ItemCost2 ItemNum2 CharacterPopulation GrowthFactor"},
    {"Heroes", "PassiveSkill BreakLevelUnlockPassiveSkill"},
    {"ItemPackage", "ExchangeItem ExchangeNum"},
    {"Loading", "LoadingPic Weight"},
    {"Loading", "TiggerType TiggerParam"},
    {"LoadingText", "Text TextCancealTyep TextCancealParam"},
    {"PlayModeAttackOn",
     "MapLevel1 Description SubLevelName KnightLevelRequired EnergyCostAfterWin OutputItem1 OutputItem1MinCount "
     "OutputItem2 OutputItem2MinCount OutputItem3 OutputItem3MinCount OutputItem4 OutputItem4MinCount OutputItem5 "
     "OutputItem5MinCount UIDetailViewTitle LimitedArmyType RecommendNum"},
    {"Shop", "AttackOnShopTabIndex AttackOnMode AttackOnUnlockLevel"},
    {"Shop", "Position Vip"},
    {"ShopDropGroup", "ItemID ItemDropWeight ItemNum Currency Price"},
    {"Spar", "Attribute1_Num Des1"},
    {"Spar", "Attribute2_Num Des2"},
    {"SparDraw", "FirstCrystalItem FirstCrystalItemNum FirstCrystalProbability"},
    {"SparDraw", "Item ItemNum Probability"},
    {"SparDraw", "SpecialItem SpecialItemNum SpecialProbability"},
    {"SparUnloading", "SparLevel UnloadingPrice"},
    {"SparUpgrade", "RequireGranuleNum SpecialItemNum"},
    {"TeamBuff", "Rule Side Factor ArmyParam CharacterParam"},
    {"Towers", "AttackFrame TotalAttackFrame"},
    {"Treasure", "Item ItemNum Weight"},
    {"TreasurePseudoDropGroup", "TimeFrom TimeTo"},
    {"TutorialText", "Name CharacterSprite"},
    {"VipReward", "VipReward VipRewardNum"},
};
