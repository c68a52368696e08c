"""Heroes, troops, bosses and everything that makes them stronger."""
from string import ascii_letters

from curves import *
from sheet import keys, sheet, table_for, text_keys

heroes = table_for("Heroes", "heroes")
troops = table_for("Characters", "troops")
skills = table_for("Skill", "skills")
bosses = table_for("Boss", "bosses")
towers = table_for("Towers", "towers")
texts = text_keys()

HERO_TYPES = ["Command", "Strength", "Intelligence"]
RANKS = {"A": 0, "S": 1, "SS": 2}
# Troop kinds that heroes of the roster lead, as the keys of the growth sheets spell them.
KINDS = {
    "SWORDMAN": "CHARA_SWORDMAN", "HEAVY_WARRIOR": "CHARA_HEAVY_WARRIOR", "ARCHER": "CHARA_ARCHER",
    "CROSSBOWMAN": "CHARA_CROSSBOWMAN", "MACE_KNIGHT": "CHARA_MACE_KNIGHT", "HOLY_KNIGHT": "CHARA_HOLY_KNIGHT",
}


def camel(key, prefix=""):
    """HERO_SEVEN_FOX -> SevenFox, the form of all resource names."""
    return "".join(word.capitalize() for word in key.removeprefix(prefix).split("_"))


def text(key):
    """The key itself if such a text exists, else None."""
    return key if key in texts else None


def kind_of(troop):
    return next((kind for kind, key in KINDS.items() if key == troop), None)


# --- Heroes -------------------------------------------------------------------------------------------------------

# Sum of the three primary stats and of their growth by rank. Half goes to the hero's own type, 30 % to his lean,
# the rest to the third: heroes of one rank differ in shape, never in sum.
STAT_SUM = {"A": 66, "S": 72, "SS": 78}
GROWTH_SUM = {"A": 3.0, "S": 4.3, "SS": 5.35}
SHARES = (0.5, 0.3, 0.2)

FIGHTS = {  # way of fighting: projectile, reach, sound
    "melee": (None, 3, "SFX_BATTLE_BERSERKER_ATTACK"),
    "arrow": ("PROJ_HERO_ARROW", 28, "SFX_BATTLE_RIFLEMAN_ATTACK"),
    "blade": ("PROJ_BLADE_ARROW", 24, "SFX_BATTLE_RIFLEMAN_ATTACK"),
    "fire": ("PROJ_FIRE_BALL", 26, "SFX_BATTLE_MIRA_ATTACK_LAUNCH_FIREBALL"),
    "light": ("PROJ_ANGELA_BALL", 28, "SFX_BATTLE_MIRA_ATTACK_LAUNCH_FIREBALL"),
}
ANIMATIONS = {"ULEULE": "UIEULE", "CHLOE": "CHOLE", "WENDINY": "NESETA", "KARGATH": "GRIZZLY", "SCHOLES": "CLARKE",
              "SEVEN_SERPENT": "SERPENT", "SEVEN_FOX": "FOX", "SEVEN_GOAT": "GOAT", "SEVEN_DRAGON": "DRAGON"}
# Promotions that bring a passive skill, and the skills in that order: the troop's own first, the strong forms of two of
# them last.
PASSIVE_BREAKS = [1, 2, 3, 5, 7, 9]
PASSIVES = {"melee": ["HARD", "COMMAND", "DEFEND", "BREAK", "EX_HARD", "EX_COMMAND"],
            "ranged": ["ROAR", "CALM", "SPEED", "BREAK", "EX_ROAR", "EX_CALM"],
            "rider": ["ARDOUR", "SPEED", "FEARLESS", "BREAK", "EX_ARDOUR", "EX_FEARLESS"]}


def stat_shares(hero):
    order = [hero["type"], hero["lean"]]
    order += [kind for kind in HERO_TYPES if kind not in order]
    return {kind: SHARES[order.index(kind)] for kind in HERO_TYPES}


def passive_skills(hero):
    troop = hero["troop"]
    kind = kind_of(troop).replace("_", "")
    style = {"ARMY_TYPE_INFANTRY": "melee", "ARMY_TYPE_ARCHER": "ranged", "ARMY_TYPE_KNIGHT": "rider"}
    return [f"PASSIVE_SKILL_BREAK_{kind}" if name == "BREAK" else f"PASSIVE_SKILL_{kind}_{name}"
            for name in PASSIVES[style[troops[troop]["army"]]]]


@sheet("Heroes")
def hero_row(key, hero_id):
    hero = heroes[key]
    short = key.removeprefix("HERO_")
    model = camel(key, "HERO_")
    shares = stat_shares(hero)
    shot, reach, sound = FIGHTS[hero["fight"]]
    player = "HERO_EVOLVE_" + short in keys("HeroEvolve")
    league = 300 <= hero_id < 400  # those of the prologue, from 400 on, fight for the player
    animation = "ANIMATION_" + ANIMATIONS.get(short, short)
    gear = f"EQUIPMENT_{hero['type'].upper()}_{2 if shot else 1}_"
    troop = troops[hero["troop"]]
    return {
        "Name": hero["idea"], "NameKey": "LOC_HEROES_NAMECN_" + key, "DesKey": "LOC_HEROES_DESCN_" + key,
        "IsForPlayer": player, "Qualification": 10 + 2 * RANKS[hero["rank"]], "MainColor": "#" + hero["colour"],
        "PrefabName": model, "Prefab3d": model, "Prefab3dScale": 1,
        "PresenterDistance": 12, "PresenterOffsetY": 0, "PresenterAngle": 10, "Genda": hero["sex"],
        "Animation": animation if animation in keys("Animation") else "ANIMATION_BAREN", "AnimationPrefab": model,
        "UISpriteIconLargeName": f"icon_Hero_{model}_Large", "UISpriteIconName": f"icon_Hero_{model}",
        "UISpritePoseName": model, "UISpriteFaceName": model + "_Normal", "UISpriteCutinName": model,
        "SkillCutinStyle": "Red" if league else "Blue", "IsRanged": shot is not None, "Projectile": shot,
        "Rank": hero["rank"], "DefaultStar": RANKS[hero["rank"]] + 1,
        "SteeringForce": 4, "MaxSteeringForce": 6, "FormationSpace": 4, "Speed": troop["speed"],
        "PerceptionRadius": 2.4, "ColliderRadius": 1.5, "CharacterType": hero["troop"], "HeroType": hero["type"],
        "Cmd_Base": round(STAT_SUM[hero["rank"]] * shares["Command"]),
        "Str_Base": round(STAT_SUM[hero["rank"]] * shares["Strength"]),
        "Int_Base": round(STAT_SUM[hero["rank"]] * shares["Intelligence"]),
        "CmdPotential_Base": GROWTH_SUM[hero["rank"]] * shares["Command"],
        "StrPotential_Base": GROWTH_SUM[hero["rank"]] * shares["Strength"],
        "IntPotential_Base": GROWTH_SUM[hero["rank"]] * shares["Intelligence"],
        "AttackRadius": reach, "AttackSpeed": hero["interval"], "DamageRadius": 3 if hero["fight"] == "fire" else 0,
        "SFX_Attack_Start": sound,
        "SFX_Attack_End": "SFX_BATTLE_MIRA_ATTACK_FIREBALL_HIT" if hero["fight"] == "fire" else None,
        "SFX_Dead": "SFX_BATTLE_MIRA_DEAD" if hero["sex"] == "Female" else "SFX_BATTLE_BERSERKER_DEAD",
        "EffectDead": "EFFECT_HERO_DEAD", "EffectNormalAttack": [None, None], "Height": 6, "Skill": hero["skill"],
        "BreakLevelUnlockPassiveSkill": PASSIVE_BREAKS, "PassiveSkill": passive_skills(hero),
        "EqpArmor": gear + "ARMOR", "EqpBoots": gear + "BOOTS", "EqpHelmet": gear + "HELMET",
        "EqpWeapon": gear + "WEAPON", "FormationDefault": "FORMATION_SQUARE",
        "EvolveId": "HERO_EVOLVE_" + short if player else None, "HeroBadge": "HERE_BADGE_" + short if player else None,
    }


@sheet("HeroEvolve")
def hero_evolve(key, _):
    levels = [1] + STAR_LEVELS[1:6] + [LEVELS, LEVELS]
    return {
        "HeroStar": list(range(1, STARS + 1)), "ItemCost1": "ITEM_EMBLEM_" + key.removeprefix("HERO_EVOLVE_"),
        "ItemNum1": STAR_PENNANTS, "ItemCost2": ["ITEM_GOLD"] * STARS,
        "ItemNum2": [nice(income_a_day(level) * (0.3 + 0.15 * star)) for star, level in enumerate(levels)],
        "CharacterPopulation": STAR_POPULATION, "GrowthFactor": STAR_GROWTH,
    }


# --- Troops -------------------------------------------------------------------------------------------------------

POSES = {"SWORDMAN": "Warrior"}


def fighting_values(unit):
    """A unit's values at level 1 with their growth. `unit` tells how many spearmen it is worth in each."""
    record = {}
    for name, share, first, growth in (("Hp", unit["hp"], SOLDIER_HP, SOLDIER_HP_GROWTH),
                                       ("Damage", unit["attack"], soldier_attack(1), growth_to(soldier_attack, 60)),
                                       ("Armor", unit["armour"], SOLDIER_ARMOUR, SOLDIER_ARMOUR_GROWTH),
                                       ("MagicDef", unit["ward"], SOLDIER_ARMOUR, SOLDIER_ARMOUR_GROWTH)):
        record |= {"Hitpoints" if name == "Hp" else name: round(first * share), name + "Potential": growth * share,
                   name + "PotentialFactor": STAR_GROWTH}
    return record


@sheet("Characters")
def troop_row(key, _):
    troop = troops[key]
    kind = kind_of(key)
    bulky = troop["size"] >= 2
    return {
        "Name": troop["idea"], "NameKey": text("LOC_CHARACTERS_NAMECN_" + key),
        "Conter": {"ARMY_TYPE_INFANTRY": "LOC_TXT_KNIGHT", "ARMY_TYPE_KNIGHT": "LOC_TXT_ARCHER",
                   "ARMY_TYPE_ARCHER": "LOC_TXT_INFANTRY"}[troop["army"]],
        "DesKey": text("LOC_CHARACTERS_DESKEY_" + key), "PrefabName": troop["model"], "Prefab3dName": troop["model"],
        "ArmyType": troop["army"], "CharacterSkillTree": kind and "SKILL_TREE_" + kind,
        "BreakAttribute": kind and "CORPS_BREAK_CHARACTER_" + kind, "Skill": troop["skill"], "SkillLevel": 1,
        "DamageType": troop["damage"], "HasMoveDustEffects": troop["army"] != "ARMY_TYPE_ARCHER",
        "SteeringForce": 4, "MaxSteeringForce": 6, "HousingSpace": troop["space"], "Speed": troop["speed"],
        "AccSpeed": 8, "ChargeAcc": 8, "ChargeMaxSpeed": troop["speed"] * 1.8,
        "FormationSpaceX": troop["gap"], "FormationSpaceY": troop["gap"], "PerceptionRadius": troop["size"] + 0.9,
        "ColliderRadius": troop["size"], "IsRanged": troop["shot"] != "None", "Projectile": troop["shot"],
        "AttackRadius": troop["reach"], "AttackSpeed": troop["interval"],
        "DamageRadius": {"CHARA_STEAM_TANK": 18, "CHARA_SABOTEUR": 8, "CHARA_3D_CRAZY_SCIENTIST": 3}.get(key, 0),
        "AttackFrame": [9, 11], "TotalAttackFrame": [20, 22], "EffectNormalAttack": [None, None],
        "UISpritePose": "ui_UnitPose_" + (POSES.get(kind) or troop["model"]),
        "SFX_Attack_Start": troop["blow"], "SFX_Dead": troop["cry"],
        "EffectDead": "EFFECT_DESTROYER_EXPLOSION" if key == "CHARA_STEAM_TANK" else
                      "EFFECT_BALLISTA_DEAD" if key == "CHARA_BALLISTA" else None,
        "Height": troop["height"], "AnimationPrefab": troop["model"], "RunAnimationTime": 0.9 if bulky else 0.6,
        "CastSkillTick": 18, "CastSkillTotalTick": 34, **fighting_values(troop),
    }


@sheet("Boss")
def boss_row(key, _):
    boss = bosses[key]
    kind = text("LOC_CHARACTERS_NAMECN_" + key.removesuffix("_GUILD"))
    return {
        "Name": boss["idea"], "NameKey": kind, "BossType": boss["type"], "SkillLevel": boss["skill_level"],
        **fighting_values(boss),
    }


@sheet("Towers")
def tower_row(key, _):
    tower = towers[key]
    values = fighting_values(tower)
    return {
        "NameKey": "LOC_TOWER_NAME_" + key, "Name": camel(key), "PrefabName": camel(key), "ArmyType": "None",
        "HousingSpace": 20, "ColliderRadius": 6, "Projectile": tower["shot"], "DeadEffect": tower["dead"],
        "SecondsToChangeTarget": 6, "AttackRadius": tower["reach"], "MiniAttackRadius": tower["nearest"],
        "DamageRadius": tower["radius"], "Height": tower["height"], "AttackSpeed": tower["interval"], "IsRanged": True,
        "AttackFrame": [12, 14], "TotalAttackFrame": [30, 32], "HitPoints": values.pop("Hitpoints"), **values,
    }


# Hero levels that the boss skill levels 0 to 3 are made for, and the share of a spearman's life that a hit takes.
BOSS_SKILL_LEVELS = [10, 45, 60, 75]
BOSS_SKILLS = {"DRAGON_JUMP": 1.2, "DRAGON_TAIL_KICK": 0.9, "DRAGON_BREATH_OF_FIRE": 0.25, "ICE_BEAR_JUMP": 1.2,
               "ICE_BEAR_SHAKE": 0.8, "DESERT_WOLF_CHARGE": 1.1, "DESERT_WOLF_SHADOW_STRIKE": 0.9,
               "MINOTAUR_JUMP": 1.3, "MINOTAUR_PRAIRIE_FIRE": 0.5, "MINOTAUR_MAGIC_FIRE": 0.12}


@sheet("BossSkill")
def boss_skill(key, _):
    name = key.removeprefix("BOSS_SKILL_")
    damage = [nice(soldier_hp(level) * BOSS_SKILLS.get(name, 0)) for level in BOSS_SKILL_LEVELS]
    seconds = {"ICE_BEAR_ROAR": 8, "DESERT_WOLF_SHADOW_STRIKE": 2, "MINOTAUR_MAGIC_FIRE": 6}.get(name, 0)
    roar = name == "ICE_BEAR_ROAR"
    return {"Damage": damage, "Radius": [40 if roar else 0] * 4, "ExtraParam1": [seconds] * 4,
            "ExtraParam2": [-40, -50, -60, -70] if roar else [0] * 4}


# --- Skills -------------------------------------------------------------------------------------------------------

SKILL_LEVELS = BREAKS + 1
# A hero's blow and his magic against the life of an even spearman; both stay near these shares at every level.
BLOW_SHARE, MAGIC_SHARE = 0.39, 0.53
# The units shown behind a skill's first and second level value; most are plain numbers.
UNITS = {name: ("%", "") for name in ("POISON", "TOUCH_OF_HOLY_SPIRTE", "RAGE_OF_TITAN", "ICE_BLAST", "BLOODTHIRSTY",
                                      "RAGE_OF_DRAGON", "WOLF_BLOODTHIRSTY", "POWER_OF_BARBARIAN", "SOUL_SPLIT")}
UNITS |= {"CALL_THE_APPARITION": ("", "%"), "COMMAND_TO_SHIELD": ("00%", "")}  # the latter counts in hundreds


def steps(first, last):
    """Ten values from first to last, one for each skill level."""
    if first == "":
        return [0] * SKILL_LEVELS
    return [round(first + (last - first) * level / (SKILL_LEVELS - 1)) for level in range(SKILL_LEVELS)]


@sheet("Skill")
def skill_row(key, _):
    skill = skills[key]
    name = key.removeprefix("SKILL_")
    physical = skill["damage"] == "Physical"
    power = skill["power"] / 100
    factor = 0.7 * power / (BLOW_SHARE if physical else MAGIC_SHARE)
    base = [nice(0.3 * power * soldier_hp(min(level, LEVELS))) for level in BREAK_LEVELS]
    first, second = steps(skill["from1"], skill["to1"]), steps(skill["from2"], skill["to2"])
    one = text("LOC_SKILL_DES_" + key)
    shown = {}
    for number, values in ((1, first if skill["from1"] != "" else base), (2, second if skill["from2"] != "" else base)):
        grows = values[0] != values[-1]
        shown |= {f"AttributeBoostTips{number}": text(f"LOC_{key}_ATTRIBUTE_BOOST_TIPS_{number}") if grows else None,
                  f"AttributeFromTo{number}": [f"{value}{UNITS.get(name, ('', ''))[number - 1]}" for value in values]}
    return shown | {
        "NameKey": "LOC_SKILL_NAME_" + key, "Lv": list(range(1, SKILL_LEVELS + 1)),
        "DesKey": [one] if one else [f"LOC_SKILL_DES_{key}_{level}" for level in range(1, SKILL_LEVELS + 1)],
        "DamageType": skill["damage"], "SkillDamageType": skill["class"], "DamageSpec": skill["spec"],
        "Parameter1": first, "Parameter2": second, "Parameter3": [0] * SKILL_LEVELS,
        "PhysicalFactor": factor if physical else 0, "MagicFactor": 0 if physical else factor, "BaseDamage": base,
        "AdjustFactor": 0, "ConfigFile": skill["config"], "TargetTeam": skill["team"], "ActionDelay": skill["delay"],
        "ChantTime": skill["chant"], "CanBeInterrupt": skill["chant"] > 0,
        "IconResName": "icon_Skill_" + camel(key, "SKILL_"), "Mana": skill["cost"], "CoolTime": skill["cool"],
        "Duration": 0, "NexusEffect": skill["nexus"],
    }


# What the nine passive skills of a troop raise, in per cent of the value; the EX form gives twice as much. Both the
# hero and his troop have the skill, so only values that troops know may be named.
TRADES = {"COMMAND": ("HP", 6, None, 0), "ROAR": ("Damage", 6, None, 0), "HARD": ("Armor", 10, None, 0),
          "MAGICGOD": ("MagicDef", 10, None, 0), "SPEED": ("MoveSpeed", 5, None, 0),
          "DEFEND": ("Armor", 6, "MagicDef", 6), "CALM": ("HP", 4, "MagicDef", 6),
          "FEARLESS": ("HP", 4, "Damage", 3), "ARDOUR": ("Damage", 4, "Armor", 5)}


@sheet("PassiveSkill")
def passive_skill(key, _):
    name = key.removeprefix("PASSIVE_SKILL_")
    icon = {"IconSprite": "icon_Passive_" + camel(name), "DisableIconSprite": "icon_Passive_Locked"}
    if name.startswith("BREAK_"):  # the battle gives these an effect of their own: 15 % more damage to that kind
        kind = name.removeprefix("BREAK_")
        return {"Name": text("LOC_PASSIVESKILL_NAME_" + name) or "LOC_PASSIVESKILL_NAME_BREAK_MACENIGHT",
                "NameLocKey": "LOC_SKILL_BREAK_" + kind, "DesLocKey": "LOC_SKILL_DES_BREAK_" + kind,
                "TroopType": kind, "IsAttributeSkill": False, "Attribute1Num": 15, **icon}
    kind, trade = name.split("_", 1)
    strong = trade.startswith("EX_")
    first, amount1, second, amount2 = TRADES[trade.removeprefix("EX_")]
    scale = 2 if strong else 1
    plain = trade.removeprefix("EX_")
    return {"Name": "LOC_PASSIVESKILL_NAME_" + trade, "NameLocKey": "LOC_SKILL_" + trade,
            "DesLocKey": ("LOC_SKILL_EX_DES_" if strong else "LOC_SKILL_DES_") + plain,
            "TroopType": kind, "IsAttributeSkill": True,
            "Attribute1Type": first, "Attribute1BuffType": "Percentage", "Attribute1Num": amount1 * scale,
            "Attribute2Type": second or "None", "Attribute2BuffType": "Percentage", "Attribute2Num": amount2 * scale,
            "IconSprite": "icon_Passive_" + camel(trade), "DisableIconSprite": "icon_Passive_Locked"}


# --- Promotions (kit) ---------------------------------------------------------------------------------------------

# Kit worn for each promotion: colour, first piece, pieces. Fifth pieces are heirlooms, sold by the corps shop.
KITS = [("WHITE", 1, 4), ("GREEN", 1, 4), ("GREEN", 1, 4), ("BLUE", 1, 5), ("BLUE", 6, 5), ("BLUE", 6, 5),
        ("PURPLE", 1, 5), ("PURPLE", 6, 5), ("PURPLE", 11, 5), ("PURPLE", 11, 5)]
KIT_COUNTS = [1, 2, 5, 4, 6, 9, 8, 10, 12, 15]
# Shares of a spearman's value at the promotion's level that its kit adds, for the hero and for his troop.
KIT_VALUES = ["HP", "Damage", "Armor", "MagicDef", "Magic"]
KIT_HERO = {"HP": 0.5, "Damage": 0.25, "Armor": 0.15, "MagicDef": 0.15, "Magic": 0.4}
KIT_TROOP = {"HP": 0.05, "Damage": 0.04, "Armor": 0.08, "MagicDef": 0.08}


def yard_stick(value, level):
    level = min(level, LEVELS)
    if value == "HP":
        return soldier_hp(level)
    if value in ("Damage", "Magic"):
        return soldier_attack(level)
    return soldier(level, SOLDIER_ARMOUR, SOLDIER_ARMOUR_GROWTH)


def kit_gain(value, step, shares):
    """How much one promotion adds to a value. The fifth piece, and with it magic, begins with the blue kits."""
    if value == "Magic" and KITS[step][2] < 5:
        return 0
    return max(1, round(shares.get(value, 0) * yard_stick(value, BREAK_LEVELS[step]))) if value in shares else 0


@sheet("CorpsBreak")
def corps_break(key, _):
    army = key.removeprefix("CORPS_BREAK_")
    all_steps = range(BREAKS + 1)
    record = {"CorpsBreak": list(range(1, BREAKS + 1)), "AddCorps": [0] * BREAKS}
    for slot in range(1, 6):
        value = KIT_VALUES[slot - 1]
        troop_value = value if value in KIT_TROOP else "HP"
        worn = [KITS[step][2] >= slot for step in all_steps]
        # A promotion takes the kit off, and gives troops as much life as one piece did. So where two pieces give life,
        # each gives half. Only the ninth promotion brings a knack that gives more than both.
        givers = [2 if troop_value == "HP" and KITS[step][2] == 5 and step < BREAKS - 1 else 1 for step in all_steps]
        record |= {
            f"CorpsBreakResource{slot}": [f"ITEM_CORPS_BREAK_{army}_{KITS[step][0]}_{KITS[step][1] + slot - 1}"
                                          if worn[step] else None for step in all_steps],
            f"ResourceNum{slot}": [KIT_COUNTS[step] if worn[step] else 0 for step in all_steps],
            f"HeroLevel{slot}": BREAK_LEVELS, f"HeroAtt{slot}_Type": [value] * (BREAKS + 1),
            f"HeroAtt{slot}_Num": [kit_gain(value, step, KIT_HERO) for step in all_steps],
            f"CharAtt{slot}_Type": [troop_value] * (BREAKS + 1),
            f"CharAtt{slot}_Num": [kit_gain(troop_value, step, KIT_TROOP) // givers[step] for step in all_steps],
        }
    return record


def break_gains(shares, scale=1):
    columns = {"HitpointsPerBreak": "HP", "DamagePerBreak": "Damage", "ArmorPerBreak": "Armor",
               "MagicDefPerBreak": "MagicDef", "MagicPerBreak": "Magic"}
    return {"CorpsBreak": list(range(1, BREAKS + 1))} | {
        column: [round(kit_gain(value, step, shares) * scale) for step in range(BREAKS)]
        for column, value in columns.items() if value in shares}


@sheet("CorpsBreakHeroAttribute")
def hero_break_gains(_, __):
    return break_gains(KIT_HERO)


@sheet("CorpsBreakCharacterAttribute")
def troop_break_gains(key, _):
    troop = troops[KINDS[key.removeprefix("CORPS_BREAK_CHARACTER_")]]
    return break_gains(KIT_TROOP, (troop["hp"] * troop["attack"]) ** 0.5)


# --- Training yard (skill trees) ----------------------------------------------------------------------------------

STAGES, STEPS = 4, 4
STAGE_LEVELS = [19, 35, 50, 70, 90]  # player levels at which a stage begins; the yard opens with the first


def step_level(step):
    """Player level that a step of the skill tree is meant for: the steps of a stage spread evenly over its levels."""
    stage = step // STEPS
    return STAGE_LEVELS[stage] + (STAGE_LEVELS[stage + 1] - STAGE_LEVELS[stage]) * (step % STEPS) // STEPS


def step_price(step):
    """Gold price of a step of the skill tree: its share of what comes in during its quarter of the stage. Each of the
    three trees has four values to raise."""
    stage, level = step // STEPS, step_level(step)
    levels = (STAGE_LEVELS[stage + 1] - STAGE_LEVELS[stage]) / STEPS
    return nice(gold_between(level, level + 1) * levels * 0.075 / (3 * 4))


@sheet("ArmyTypeSkillTree")
def tree_prices(_, __):
    all_steps = range(STAGES * STEPS)
    return {
        "Stage": list(range(1, STAGES + 1)), "Level": [STEPS] * STAGES, "EvolveRuneNum": [5, 15, 30, 60],
        "EvolveNormalRuneNum": [20, 50, 100, 200], "EvolveKnightLvRequirement": STAGE_LEVELS[1:],
        "UpgradeNormalRuneNum": [4 + 3 * step for step in all_steps],
        "UpgradeGold": [step_price(step) for step in all_steps],
    }


@sheet("CharacterSkillTree")
def tree_gains(key, _):
    kind = key.removeprefix("SKILL_TREE_")
    troop = troops[KINDS[kind]]
    army = {"ARMY_TYPE_INFANTRY": "INFANTRY", "ARMY_TYPE_KNIGHT": "KNIGHT", "ARMY_TYPE_ARCHER": "ARCHER"}[troop["army"]]

    def gains(value, scale, share, levels):
        return [max(1, round(yard_stick(value, level) * scale * share)) for level in levels]

    record = {"ArmyTypeSkillTree": "ARMYTYPE_SKILLTREE_" + army}
    for value, stage, step, scale in (("HP", "HP", "HPPerlLevel", troop["hp"]),
                                      ("Damage", "Damage", "DamagePerLevel", troop["attack"]),
                                      ("Armor", "Armor", "ArmorPerLevel", troop["armour"]),
                                      ("MagicDef", "MagicDef", "MagicDefPerLevel", troop["ward"])):
        record[stage] = [0] + gains(value, scale, 0.02, STAGE_LEVELS[1:STAGES])
        record[step] = gains(value, scale, 0.012, [step_level(index) for index in range(STAGES * STEPS)])
    return record


# --- Equipment ----------------------------------------------------------------------------------------------------

EVOLVES = 10
# Value of a piece at level 1 and fully refined at level 80. Set 1 is for heroes who stand in the line, set 2 for
# those who shoot.
PIECES = {
    "ARMOR": [("HP", 120, 2400), ("Armor", 8, 220)],
    "HELMET": [("HP", 60, 1400), ("MagicDef", 8, 220)],
    "BOOTS": [("HP", 50, 1100), ("Armor", 5, 120)],
    "WEAPON": {"COMMAND": [("Damage", 12, 300), ("HP", 30, 700)],
               "STRENGTH": [("Damage", 14, 360), ("CriticalHit", 4, 120)],
               "INTELLIGENCE": [("Magic", 18, 520), ("Damage", 8, 200)]},
}
SET_SCALE = {("1", True): 1.1, ("1", False): 0.95, ("2", True): 0.9, ("2", False): 1.1}  # (set, protects)
EXTRA = {"ARMOR": {"Hitpoints": 30}, "HELMET": {"MagicDef": 8}, "BOOTS": {"Armor": 8}, "WEAPON": {}}
WEAPON_EXTRA = {"COMMAND": {"ArmorPenetration": 6}, "STRENGTH": {"CriticalHit": 8, "ArmorPenetration": 4},
                "INTELLIGENCE": {"MagicPenetration": 8}}


def refined(stage):
    return 1 + 0.12 * stage


@sheet("Equipment")
def equipment(key, _):
    hero_type, number, slot = key.removeprefix("EQUIPMENT_").split("_")
    values = PIECES[slot][hero_type] if slot == "WEAPON" else PIECES[slot]
    scale = SET_SCALE[number, slot != "WEAPON"]
    extra = WEAPON_EXTRA[hero_type] if slot == "WEAPON" else EXTRA[slot]
    record = {"NameKey": ["LOC_EQUIPMENT_NAME_" + key] * EVOLVES, "DesKey": ["LOC_EQUIPMENT_DESCN_" + key] * EVOLVES,
              "Type": slot.capitalize(), "UISpriteIcon": "icon_" + camel(key)}
    for index, (kind, first, last) in enumerate(values, 1):
        growth = (last - first) * scale / (EQUIPMENT_TOP - 1) / refined(EVOLVES - 1)
        record |= {f"Attribute{index}_Type": kind, f"Attribute{index}_Num": round(first * scale),
                   f"Attribute{index}_Potential": [growth * refined(stage) for stage in range(EVOLVES)]}
    for bonus in ("CriticalHit", "ArmorPenetration", "MagicPenetration", "Hitpoints", "Damage", "Armor", "Magic",
                  "MagicDef"):
        record["Evolve_" + bonus] = [extra.get(bonus, 0) * stage for stage in range(EVOLVES)]
    return record


COLOURS = ["White", "Green", "Green1", "Blue", "Blue1", "Blue2", "Purple", "Purple1", "Purple2", "Purple3"]
WHETSTONES = [0, 1, 12, 20, 32, 48, 70, 95, 125, 160]


@sheet("EquipmentEvolve")
def equipment_evolve():
    for stage, colour in enumerate(COLOURS):
        low = EVOLVE_LEVELS[max(0, stage - 1)]
        yield {"LevelRequire": EVOLVE_REQUIRES[stage], "Consume": "ITEM_HILL_STONE", "ConsumeNum": WHETSTONES[stage],
               "Gold": price(low, EVOLVE_LEVELS[stage], 0.15, 4 * HEROES_RAISED) if stage else 0,
               "NameSuffix": colour.lstrip(ascii_letters), "Rarity": colour,
               "ColorKey": "LOC_EQUIPMENTEVOLVE_NAMECN_" + colour.rstrip("123").upper()}


@sheet("EquipmentUpgrade")
def equipment_upgrade():
    for level in range(EQUIPMENT_TOP):
        yield {"EquipmentUpgradeCost": price(max(1, level), level + 1, 0.4, 4 * HEROES_RAISED) if level else 0}


MASTER_LEVELS = [1] + EVOLVE_LEVELS[1:]


@sheet("EquipmentMaster")
def equipment_master(key, _):
    def gains(value, share):
        return [0] + [max(1, round(yard_stick(value, level) * share)) for level in MASTER_LEVELS[1:]]

    hero_type = key.removeprefix("EQP_MASTER_HERO_").removesuffix("_TYPE")
    main = {"COMMAND": "HP", "STRENGTH": "Damage", "INTELLIGENCE": "Magic"}[hero_type]
    shares = {"HP": 0.6, "Damage": 0.4, "Armor": 0.2, "Magic": 0.4, "MagicDef": 0.2}
    shares[main] *= 1.5
    return {"Lv": list(range(1, EVOLVES + 1)), "NameKey": "LOC_EQUIPMENT_MASTER_LV", "EqpRarityRequirement": COLOURS,
            "Hitpoints": gains("HP", shares["HP"]), "Damage": gains("Damage", shares["Damage"]),
            "Armor": gains("Armor", shares["Armor"]), "Magic": gains("Magic", shares["Magic"]),
            "MagicDef": gains("MagicDef", shares["MagicDef"])}


# --- Crests -------------------------------------------------------------------------------------------------------

CREST_TOP = 10
# Every third level of an emblem is a milestone: the first brings skill points, then the spar set counts more, then the
# troop profits.
CREST_LEVELS = [1, 10, 20, 28, 36, 44, 52, 60, 70, 80]


@sheet("HeroBadge")
def hero_badge(key, _):
    hero = heroes["HERO_" + key.removeprefix("HERE_BADGE_")]
    plain = [f"BADGE_HERO_{hero['type'].upper()}_TYPE_{number}" for number in (1, 2, 4, 6, 8, 10)]
    mana = RANKS[hero["rank"]]
    return {"BadgeLevel": list(range(1, CREST_TOP + 1)),
            "AddBadgeAttribute": [plain[0], plain[1], f"BADGE_INITIAL_MANA_{mana + 1}", plain[2], plain[3],
                                  "BADGE_SPAR_SUIT_MULTIPLE_1", plain[4], plain[5],
                                  f"BADGE_INITIAL_MANA_{mana + 3}", f"BADGE_CHARACTER_{kind_of(hero['troop'])}_1"]}


@sheet("Badge")
def badge(key, _):
    name = key.removeprefix("BADGE_")
    number = int(name.rsplit("_", 1)[1])
    if name.startswith("INITIAL_MANA"):
        return {"Type": "InitialMana", "Parameter1": 0.5 + 0.5 * number}
    if name.startswith("SPAR_SUIT"):
        return {"Type": "SparSuitMultiple", "Parameter1": 1.5}
    if name.startswith("CHARACTER"):
        troop = troops[KINDS[name.removeprefix("CHARACTER_").removesuffix("_1")]]
        return {"Type": "CharacterAttribute", "Hitpoints": round(120 * troop["hp"]),
                "Damage": round(8 * troop["attack"]),
                "Armor": 30, "MagicDef": 30}
    level = CREST_LEVELS[number - 1]
    return {"Type": "HeroAttribute", "Hitpoints": nice(yard_stick("HP", level) * 0.6),
            "Damage": max(2, nice(yard_stick("Damage", level) * 0.3)), "Armor": 6 + 4 * number,
            "Magic": max(2, nice(yard_stick("Damage", level) * 0.4)), "MagicDef": 6 + 4 * number}


@sheet("BadgeUpgrade")
def badge_upgrade():
    chances = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.45, 0.4, 0.35, 0.3]
    for level, chance in enumerate(chances):
        milestone = level % 3 == 2
        yield {"UpgradeProb": chance, "InvariantProb": (1 - chance) / 2, "ReduceNum": 0 if level < 3 else 1,
               "NormalStoneNum": 5 + 5 * level, "HighStoneNum": level - 1 if milestone else 0,
               "ProtectItem": "ITEM_STONE_APOCALYPSE" if level > 5 else "ITEM_STONE_BLESSING",
               "ProtectItemNum": 0 if level < 3 else 1 + level // 3}  # a failure there costs no level


# --- River glass (spars) ------------------------------------------------------------------------------------------

GLASS_TOP = 10
GLASS = {"HP": ("HP", 140), "ATK": ("Damage", 9), "MGK": ("Magic", 13), "ARM": ("Armor", 10), "SPR": ("MagicDef", 10),
         "CRT": ("CriticalHit", 8), "CRTH": ("CriticalDamage", 60), "ARP": ("ArmorPenetration", 9),
         "MPEN": ("MagicPenetration", 9)}
GLASS_ICONS = {"Magic": "icon_Attribute_Magic", "MagicDef": "icon_Attribute_MagicDamage",
               "CriticalHit": "icon_Attribute_Critical", "CriticalDamage": "icon_Attribute_Critical",
               "ArmorPenetration": "icon_Attribute_ArmorBroken", "MagicPenetration": "icon_Attribute_MagicBroken"}
QUALITIES = ["GREEN", "BLUE", "PURPLE", "ORANGE"]  # the number at the end of a stone's key, from 1
QUALITY_SCALE = [1, 1.6, 2.5, 4]


@sheet("Spar")
def spar(key, _):
    colour, *codes, number = key.removeprefix("SPAR_").split("_")
    quality = int(number) - 1
    dust = [10, 30, 100, 300][quality]
    if colour == "COLOR":
        return {"Category": "Color", "GranuleNum": dust * 2, "Level": [1], "Des1": ["LOC_SPAR_DES_" + key]}
    record = {"Category": colour.capitalize(), "GranuleNum": dust, "Percent": 80,
              "RequireGranuleNum": "SPAR_UPGRADE_" + QUALITIES[quality],
              "UnloadingCost": "SPAR_UNLOADING_" + QUALITIES[quality] if quality >= 2 else None,
              "Level": list(range(1, GLASS_TOP + 1))}
    for index, code in enumerate(codes, 1):
        value, amount = GLASS[code]
        amount *= QUALITY_SCALE[quality] * (1 if len(codes) == 1 else 0.65)
        record |= {f"Des{index}": ["LOC_SPAR_DES_" + code] * GLASS_TOP, f"Attribute{index}_Type": value,
                   f"AttributeIcon{index}": GLASS_ICONS.get(value, "icon_Attribute_" + value),
                   f"Attribute{index}_Num": [round(amount * (1 + 0.35 * level)) for level in range(GLASS_TOP)]}
    return record


@sheet("SparUpgrade")
def spar_upgrade(key, _):
    quality = QUALITIES.index(key.removeprefix("SPAR_UPGRADE_"))
    return {"Level": list(range(1, GLASS_TOP + 1)), "Item": ["ITEM_GRANILE"] * GLASS_TOP,
            "RequireGranuleNum": [nice(10 * QUALITY_SCALE[quality] * level ** 1.7) for level in range(1,
                                                                                                      GLASS_TOP + 1)],
            "SpecialItem": ["ITEM_SPAR_COLOR_4"] * GLASS_TOP,
            "SpecialItemNum": [1 if quality == 3 and level >= 8 else 0 for level in range(1, GLASS_TOP + 1)]}


@sheet("SparUnloading")
def spar_unloading(key, _):
    quality = key.removeprefix("SPAR_UNLOADING_")
    gems = {"PURPLE": 10, "ORANGE": 30}[quality]
    return {"RequireRarity": quality.capitalize(), "SparLevel": list(range(1, GLASS_TOP + 1)),
            "UnloadingCurrency": ["ITEM_CRYSTAL"] * GLASS_TOP,
            "UnloadingPrice": [gems + gems * level // 3 for level in range(GLASS_TOP)]}


@sheet("SparSuit")
def spar_suit(key, suit):
    quality, part = key.removeprefix("SPAR_SUIT_").split("_")
    return {"RequireRarity": quality.capitalize(), "RequireNum": int(part) * 2, "Hitpoints": 100 * suit * suit,
            "Damage": 5 * suit * suit, "Armor": 8 * suit, "Magic": 7 * suit * suit, "MagicDef": 8 * suit}


# Per cent of each box's stones by quality. About one draw in five opens the third box, one in fifty the last.
BOX_QUALITIES = [(100, 0, 0, 0), (90, 10, 0, 0), (45, 50, 5, 0), (0, 60, 34, 6), (0, 0, 60, 40)]
# A colourless spar is drawn as often as so many of the eighteen other kinds. The finest one raises orange spars.
COLOURLESS = [6, 6, 6, 18]


def box_stones(box):
    """{spar: weight} for a box: every kind of spar, in the qualities of the box."""
    stones = {}
    for number, (share, colourless) in enumerate(zip(BOX_QUALITIES[box - 1], COLOURLESS), 1):
        kinds = {"ITEM_" + key: colourless if "COLOR" in key else 1 for key in keys("Spar") if key[-1] == str(number)}
        stones |= {stone: round(100 * share * weight / sum(kinds.values())) for stone, weight in kinds.items() if share}
    return stones


@sheet("SparDraw")
def spar_draw(_, box):
    stones = box_stones(box)
    record = {"UpgradeProb": 0.6 - 0.1 * box, "InvariantProb": 0.3, "ReduceNum": 1, "SpecialUpgradeProb": 0.7,
              "SpecialInvariantProb": 0.2, "PresentItem": "ITEM_GRANILE", "PresentItemNum": 10 * box}
    for prefix in ("", "Special", "FirstCrystal"):
        record |= {prefix + "Item": list(stones), prefix + "ItemNum": [1] * len(stones),
                   prefix + "Probability": list(stones.values())}
    return record


# --- Fight power --------------------------------------------------------------------------------------------------

# Weighed by what each kind of growth is worth in a fight, as docs/balance.md tells.
POWER = {
    "HeroLv": [20, 40, 60, 80, LEVELS], "HeroLvPower": [4, 6, 10, 18, 22], "HeroEvolvePower": [8, 9, 7, 6, 5],
    # A star raises each level's worth and the number of soldiers, so it multiplies what the levels give.
    "HeroEvolveStar": list(range(1, STARS + 1)), "StarRatio": [1, 1.85, 2.9, 4.3, 5.7, 7.5, 9.9, 12],
    "HeroBasePower": [135, 140, 150, 160, 180, 200, 220, 245], "HeroRarity": list(range(BREAKS + 1)),
    "HeroRarityPower": [0, 50, 80, 110, 160, 220, 310, 440, 490, 780],
    "MaterialPower": [6, 8, 12, 17, 23, 31, 40, 54, 65, 0], "EquipmentLv": [20, 40, 60, EQUIPMENT_TOP],
    "EquipmentLvPower": [3, 6, 7, 8], "EquipmentRarity": list(range(EVOLVES)),
    "EquipmentRarityPower": [0, 4, 7, 10, 13, 16, 20, 23, 26, 29],
    "EquipmentMasterPower": [0, 6, 13, 18, 22, 27, 32, 39, 43, 48],
    "CharacterLvPower": [5, 7, 12, 22, 26], "CharacterEvolvePower": [11, 12, 9, 7, 6],
    "CharacterBasePower": [165, 170, 180, 195, 210, 230, 255, 280],
    "CharacterRarityPower": [0, 40, 65, 100, 145, 190, 275, 390, 440, 680],
    "CharacterSkillTree": list(range(1, STAGES + 1)), "CharacterSkillTreeLvPower": [7, 10, 15, 23],
    # A new stage forgets the sixteen steps of the one before, so it is worth those and a little more.
    "CharacterSkillTreeBreakPower": [0, 140, 250, 390], "SparSuit": list(range(1, 9)),
    "SparSuitPower": [40, 95, 260, 390, 680, 780, 1050, 1200], "SparLevel": list(range(1, GLASS_TOP + 1)),
    "OrangePower": [340 + 20 * level for level in range(GLASS_TOP)],
    "PurplePower": [178 + 14 * level for level in range(GLASS_TOP)],
    "BluePower": [68 + 9 * level for level in range(GLASS_TOP)],
    "GreenPower": [26 + 5 * level for level in range(GLASS_TOP)], "BadgeLevel": list(range(1, CREST_TOP + 1)),
    "BadgePower": [40, 65, 140, 145, 175, 1, 225, 280, 380, 430], "HeroRank": ["A", "S", "SS"],
    "RankFactor": [1, 1.08, 1.16],
}


@sheet("FightPower")
def fight_power(_, __):
    return POWER
