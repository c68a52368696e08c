// Rules for single columns, on which the game's code relies when it reads them, and the exceptions from the rules that
// hold for every column.
#pragma once
#include <string_view>

// Cells that name a file: it must stand at folder + cell, with any extension. A sprite may stand in any folder below
// Sprites/.
struct FileColumns {
  std::string_view table, columns, folder;
};
inline constexpr std::string_view DialogLines = "DialogLines";  // stands for every sheet of the folder Dialog
inline constexpr FileColumns NamedFiles[] = {
    {"BGM", "ClipName", "BGM/"},
    {"BattleText", "PrefabName", "Prefab/InGameHud/BattleText/"},
    {"BossType", "PrefabName", "Prefab/Characters/"},
    {"BossType", "UISpritePose", "Sprites/"},
    {"Characters", "Prefab3dName", "Prefab/Characters/Model/"},
    {"Characters", "PrefabName", "Prefab/Characters/"},
    {"Characters", "UISpritePose", "Sprites/"},
    {"CorpsBattle", "JammingRule", "Map/JammingRule/"},
    {"CorpsBattle", "UISprite", "Sprites/"},
    {"Cutscene", "PrefabName", "Prefab/Cutscene/"},
    {"Dialog", "DialogDataFile", "Dialog/"},
    {"DialogActor", "Portrait", "Portrait/"},
    {DialogLines, "Background", "DialogueBG/"},
    {"Effects", "Prefab", "Prefab/Effects/"},
    {"Equipment", "UISpriteIcon", "Sprites/"},
    {"GuildHeadportrait", "UISpriteIcon", "Sprites/"},
    {"Heroes", "Prefab3d", "Prefab/Heroes/Model/"},
    {"Heroes", "PrefabName", "Prefab/Heroes/"},
    {"Heroes", "UISpriteAdsName UISpritePoseName", "Portrait/"},
    {"Heroes", "UISpriteCutinName", "HeroCutIn/"},
    {"Heroes", "UISpriteFaceName UISpriteIconLargeName UISpriteIconName", "Sprites/"},
    {"Item", "UISpriteIcon", "Sprites/"},
    {"MapLevel", "MapFileName", "Map/BattleMap/"},
    {"PassiveSkill", "DisableIconSprite IconSprite", "Sprites/"},
    {"PlayModeAttackOn", "UILevelCharacterIcon", "Sprites/"},
    {"PlayerInfo", "Resource", "Sprites/"},
    {"Projectiles", "PrefabName", "Prefab/Projectiles/"},
    {"QuestText", "NPC_Pose", "Portrait/"},
    {"RunePrice", "UISprite", "Sprites/"},
    {"Sfx", "Prefab", "SFX/"},
    {"Skill", "ConfigFile", "SkillConfigFiles/"},
    {"Skill", "IconResName", "Sprites/"},
    {"Spar", "AttributeIcon1 AttributeIcon2", "Sprites/"},
    {"Speech", "FileName", "Speech/"},
    {"StoryMap", "MapPrefab", "Prefab/Map/"},
    {"Towers", "PrefabName", "Prefab/Towers/"},
    {"TutorialText", "CharacterSprite", "Sprites/"},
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

// Lists that don't fill the rows of their record, as all others do. Those in one row of this table are equally long,
// unless each stands by itself.
struct ListColumns {
  std::string_view table, columns;
  bool eachByItself = false;
};
inline constexpr ListColumns ListsOfOwnLength[] = {
    {"ArenaRobotNameBase", "Name_10 Name_11 Name_11_CNT Name_20 Name_21 Name_21_CNT", true},
    {"ArmyTypeSkillTree", "Stage Level EvolveRuneNum EvolveNormalRuneNum EvolveKnightLvRequirement"},
    {"Banquet", "BanquetHero BanquetHeroCount BanquetHeroProb"},
    {"Banquet", "EmblemNum EmblemProb"},
    {"Banquet", "SeniorHero"},
    {"BattleHint", "Content HeroToSpeech", true},
    {"BossType", "AttackFrame TotalAttackFrame"},
    {"CharacterSkillTree", "HP Damage Armor MagicDef"},
    {"Characters", "AttackFrame TotalAttackFrame"},
    {"CorpsBreak", "CorpsBreak AddCorps"},
    {"CrusadeChallenge", "LevelMin LevelMax"},
    {"Feature", "LimitType LimitValue"},
    {"FightPower", "CharacterSkillTree CharacterSkillTreeLvPower CharacterSkillTreeBreakPower"},
    {"FightPower", "EquipmentLv EquipmentLvPower"},
    {"FightPower", "HeroEvolveStar StarRatio HeroBasePower CharacterBasePower"},
    {"FightPower", "HeroLv HeroLvPower HeroEvolvePower CharacterLvPower CharacterEvolvePower"},
    {"FightPower", "HeroRank RankFactor"},
    {"FightPower", "SparSuit SparSuitPower"},
    {"GiftPackages", "Hero HeroNum"},
    {"GoldMine", "Player_Level_From Player_Level_To BuyCount"},
    {"Heroes", "EffectNormalAttack"},
    {"NameBase_CN", "EASurname EAMaleName EAFemaleName CHMaleSurname CHMaleName CHFemaleSurname CHFemaleName", true},
    {"NameBase_CNT", "EASurname EAMaleName EAFemaleName CHMaleSurname CHMaleName CHFemaleSurname CHFemaleName", true},
    {"RunHorseLightData", "Param0 Param1 Param2 Param4 Param5", true},
    {"Skill", "DesKey"},
    {"Spar", "Des2 Attribute2_Num"},
    {"TeamTournamenParam", "ConditionParam2 ConditionParam3"},
    {"Towers", "AttackFrame TotalAttackFrame"},
    {"TutorialText", "Speech"},
    {"VipReward", "Shine"},
};

// What is nearly always a slip, with what to write instead, and the columns in which it is meant.
inline constexpr std::string_view
    BelowZero = "a number below 0; write 0 or more",
    OnlyGap = "the only cell of its column without a value; write one, or None with the number 0 beside it",
    OtherTable = "no record of the table that the column's other names are from; write one of those";
struct Exception {
  std::string_view table, columns, what;
};
inline constexpr Exception Exceptions[] = {
    {"BossSkill", "ExtraParam2", BelowZero},
    {"CrusadeChallenge", "LevelGap NpcLevelGap", BelowZero},
    {DialogLines, "Position", BelowZero},
    {"BossType", "SFX_Attack_Start", OnlyGap},
    {"DialogActor", "NameKey Portrait", OnlyGap},
    {DialogLines, "Emotion PlayTween Background BackgroundColor CameraTween ScreenTween Speech", OnlyGap},
    {DialogLines, "Text Text_CNT Text_EN", OnlyGap},  // a missing text is refused as such, here and in letters
    {"LocalizationServer", "EN CN CNT", OnlyGap},
    {"GoldMine", "Tipskey", OnlyGap},
    {"MainQuest", "Parent_Quest", OnlyGap},
    {"DropGroup", "ItemID", OtherTable},
    {"Feature", "IdParam", OtherTable},
    {"Item", "ExchangeItem", OtherTable},
    {"MainQuest", "ConditionParamId", OtherTable},
};
