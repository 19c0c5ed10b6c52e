#!/usr/bin/env python3
"""Writes catalogue.txt: one line a sound sheet, its name and then its cues in order.

    python3 catalogue.py

Line n is sheet n - 1, and cues count from 0: data may hold these numbers, so new sheets go to the end (MORE).
"""
import os

SHEETS = {}                                              # name -> its cues


def sheet(name, *cues):
    assert name not in SHEETS and len(set(cues)) == len(cues), name
    SHEETS[name] = list(cues)


def numbered(name, first, last, digits=3):
    return [f"{name}{n:0{digits}d}" for n in range(first, last + 1)]


def share(total, names):                                 # as even as possible, the first ones get the rest
    return [(n, total // len(names) + (i < total % len(names))) for i, n in enumerate(names)]


HEROES = [201, 202, 203, 204, 205, 301, 302, 303, 304, 401, 402, 403, 404, 501, 502, 503, 601, 602, 603, 701, 702]
TROUBLE = [801, 802, 803, 804, 805, 806, 807, 808]       # the eight of the team Distress
TEN = [f"{n:02d}" for n in range(1, 11)]

# Voices of the stories
TEAMS = ["01PEL", "02ZOR", "03VIZ", "04QUE", "05DOL", "06MAR"]
for total, names in [
        (97, [f"ADV_VO_00_{n}" for n in TEN[1:5]]),
        (2952, [f"ADV_VO_{p}_{t}_{n}" for p in TEN[:2] for t in TEAMS for n in TEN]),
        (3816, [f"ADV_VO_{p:02d}_00Main_{n}" for p in range(3, 15) for n in (TEN[:5] if p == 8 else TEN)]),
        (1750, [f"ADV_VO_{h}_{n}" for h in HEROES for n in TEN[:4]]),
        (596, [f"ADV_VO_Event_{e}_{n}" for e in (2002, 9005) for n in TEN[:8]])]:
    for name, count in share(total, names):
        sheet(name, *numbered("ADV_VO_", 1, count))

# Music
sheet("BGM_Park", "CMN_BGM_001", "CMN_BGM_002", "CMN_BGM_003", "CMN_BGM_004", "CMN_BGM_006")
sheet("BGM_Battle", *numbered("Battle_BGM_", 1, 14), "BGM_Finish", "Battle_Event_01", "Battle_Event_02", "Battle_Event_03")
sheet("BGM_ADV", *numbered("ADV_BGM_", 1, 9), *("ADV_BGM_" + n for n in "100 102 200 201 202 300 301 302 400 401 402 403 404 405 500 501 600 800 801 900 101 601 602 603".split()),
      "dummy", "ADV_BGM_010", "dummy_0", "ADV_BGM_604")
sheet("BGM_ADV_Birthday", "ADV_BGM_901", "ADV_BGM_902")
for name in ("001_Alice 002_Pirate 004_Magic 006_Halloween 1005_KunFu 1006_Hero 1007_NewYear 1008_Novastride 1009_Pollen 1010_Alice 1013_Anniversary "
             "2001_Art 2002_Patissier 2003_Xmas 2004_Animal 2005_Valentine 2006_WhiteDay 2010_Anniversary").split():
    battle = 2 <= int(name.split("_")[0]) <= 1013
    sheet("BGM_Event" + name, "EventTop_01", *(["Battle_Event_01", "Battle_Event_02", "Battle_Event_03"] if battle else []))

# Effects of the screens
sheet("Sound_OnROM", "BGM_Title", "VO_CMN_001", *"""
    SE_00CMN_0001_TapSE SE_00CMN_0002_TapSE_b SE_00CMN_0003_PopUP SE_00CMN_0004_PopClose SE_00CMN_0005_Button SE_00CMN_0009_Tab SE_00CMN_0009_Tab_b
    SE_00CMN_0010_Slide SE_00CMN_0010_Slide_b SE_00CMN_0007_Choose SE_00CMN_0008_Choose_b SE_Title SE_01STR_0004_Tutorial_Stamp SE_01STR_0005_Tutorial_Paper
    BGM_Movie""".split(), *numbered("VO_CMN_", 100, 134), "BGM_DLMovie")
sheet("SE_Common", *"""
    SE_00CMN_0001_TapSE SE_00CMN_0004_PopClose SE_00CMN_0005_Button Stop_BGM Stop_SE Stop_VO Stop_ALL Lv_BGM_05 Lv_BGM_Reset SE_00CMN_0002_TapSE_b
    SE_00CMN_0003_PopUP SE_00CMN_0009_Tab SE_00CMN_0010_Slide Lv_BGM_FO SE_Road_Circle SE_Road_Get SE_Road_Move SE_Hero_LvUP SE_Hero_Evo SE_Profile_Equip
    SE_Story_Tab SE_00CMN_0010_Slide_b SE_AttractionLvUP SE_AreaLvUP SE_Stage_Gondola SE_Stage_Kiseki SE_Stage_LvUP SE_00CMN_0009_Tab_b SE_Ready_Top
    SE_00CMN_0007_Choose SE_00CMN_0008_Choose_b SE_Ready_Start SE_Hero_Amount SE_Option_SE SE_ADV_Menu SE_ADV_Tap SE_ADV_Close SE_Title SE_Road_Stop
    SE_Hero_CardTap SE_Profile_Name SE_Footer_Close SE_Footer_Open SE_BattleLoad SE_Item_BP SE_Battle_Start SE_Battle_Smoke SE_Battle_SpSkill SE_Battle_Boss
    SE_Battle_SpBoss SE_Battle_Succes SE_Battle_Lose SE_Battle_Res SE_Battle_Res_Stamp SE_Battle_Res_Item SE_Battle_Res_Exp SE_Battle_Res_RankUp SE_Battle_Trap
    SE_Battle_Syutugeki SE_Battle_SpBattle SE_Battle_Res_UserRankUP SE_Battle_Res_TrustUP SE_Battle_Finish SE_Battle_Item SE_Battle_Item_Get
    SE_Battle_LinkBonus SE_Battle_Move
    BGM_Room BGM_Park BGM_Pelmora BGM_ZOR BGM_Vizadozu BGM_QuenvaR BGM_Dolvinne BGM_Marrowin BGM_Finish
    GAME_SE_09MEN_0001_Evo_Eff GAME_SE_09MEN_0002_Evo_Result GAME_SE_09MEN_0003_LvUP_Card GAME_SE_06RDY_0006_Res_Exp GAME_SE_06RDY_0007_Res_RankUP
    GAME_SE_06RDY_0008_Res_SlideIn GAME_SE_03PRK_0006_Gondola GAME_SE_03PRK_0001_AttractionLvUp GAME_SE_03PRK_0002_AreaLvUp_01 GAME_SE_03PRK_0003_AreaLvUp_02
    GAME_SE_03PRK_0004_AreaLvUp_03 GAME_SE_03PRK_0005_LvUp_Slide GAME_JIN_001_Park_LvUP_Area GAME_SE_06RDY_0001_UI_Start GAME_SE_06RDY_0002_UI_Smoke
    GAME_SE_06RDY_0003_UI_GaugeMax GAME_SE_06RDY_0004_UI_Wave GAME_SE_06RDY_0005_UI_Boss GAME_SE_06RDY_0006_Res_Exp_0 GAME_SE_06RDY_0007_Res_RankUP_0
    GAME_SE_06RDY_0008_Res_SlideIn_0""".split(),
      *("GAME_SE_09MEN_0004_Road_Circle_" + c for c in "abcdefg"), *("GAME_SE_09MEN_0005_Road_CircleStop_" + c for c in "abcdefg"), *"""
    GAME_SE_09MEN_0005_Road_Get GAME_SE_09MEN_0006_SE_Road_Move GAME_SE_00CMN_0012_Footer_Close GAME_SE_00CMN_0013_Footer_Open GAME_SE_06RDY_0009_UI_SPBoss
    GAME_SE_06RDY_0010_Res_Stamp GAME_SE_06RDY_0011_Res_Item GAME_SE_06RDY_0012_UI_Win GAME_SE_06RDY_0013_UI_WinUi01 GAME_SE_06RDY_0014_UI_WinUi02
    GAME_SE_06RDY_0015_UI_Lose GAME_SE_06RDY_0016_UI_Trap GAME_SE_06RDY_0017_UI_Syutugeki GAME_SE_06RDY_0018_UI_SpBattle GAME_SE_06RDY_0019_UI_RankUP
    GAME_SE_06RDY_0020_UI_TrustUP GAME_SE_06RDY_0021_UI_LinkBonus GAME_SE_06RDY_0022_UI_Item GAME_SE_06RDY_0023_UI_ItemGet GAME_SE_06RDY_0024_UI_Move
    GAME_SE_06RDY_0025_UI_Finish SE_ParkRankUP GAME_SE_01STR_0001_Login_IN GAME_SE_01STR_0002_Login_Stamp GAME_SE_01STR_0003_Login_Get
    GAME_SE_03PRK_0008_ParkRankUp_01 GAME_SE_03PRK_0009_ParkRankUp_02 GAME_SE_03PRK_0010_ParkRankUp_03 GAME_SE_09MEN_0008_Bloom SE_Login_IN SE_Login_Stamp
    SE_Login_Get SE_Bloom Lv_BGM_OFF GAME_SE_00CMN_0014_Button_Battle GAME_SE_03PRK_0011_Item_Get GAME_SE_03PRK_0012_Window_In GAME_SE_03PRK_0013_Window_Out
    SE_AreaWindowIn SE_AreaWindowOut SE_AreaItemGet GAME_SE_09MEN_0009_SlideStop SE_SlideStop GAME_SE_06RDY_0026_Load_Henshin SE_BattleLoad_Henshin
    SE_ParkEvent_01_Success SE_ParkEvent_02_Fale GAME_SE_03PRK_0014_Charge_Fale""".split())
sheet("SE_Deco", *(f"GAME_SE_02MYR_{n:04d}_Deco_{n:02d}" for n in range(1, 26)), "GAME_SE_02MYR_0031_Deco_Put", "GAME_SE_02MYR_0032_Deco_Take",
      *"""Deco_001_Chair Deco_002_Hit Deco_003_Hold Deco_004_Jump Deco_005_Land Deco_006_Switch Deco_007_Flower Deco_008_Take Deco_009_Pull Deco_007_Flower2""".split(),
      "GAME_SE_02MYR_0033_Deco_Stoer",
      *numbered("Deco_", 100, 120))
sheet("SE_Event_Park", "GAME_SE_03PRK_0016_Fever")
sheet("SE_Scout", *("GAME_SE_04SCO_" + n for n in """
    0001_Light 0002_Gate 0003_Cart_In 0004_Cart_Run 0005_Cart_Stop 0006_Mascot_In 0007_Mascot_Jump 0008_Mascot_Throw 0009_Capsule_Fall 0010_Capsule_Roll
    0011_Capsule_Shake 0012_Capsule_Open 0013_Curtain 0014_Spotlight 0015_Fanfare 0016_Drumroll 0017_Card_Turn 0018_Card_Line 0019_Appear_N 0020_Appear_R
    0021_Appear_SR 0022_Appear_SSR 0023_Kira_SR 0023_Kira_SSR 0024_Skip 0025_Result01 0026_Result02_TeamLogo 0027_Result03_Silhouette 0028_Result04_NR
    0029_Result05_NamePlate 0030_Result06_SR 0031_Result07_Word 0032_Result08_SSR""".split()))

# Effects of the battle. Weapons in the order of the teams 2 to 8
WEAPONS = "Wand Rapier Parasol Claw Baton Katana Mallet".split()
before = ["Run", "Jump", "Land", "Guard", "Evade", "Down", "StandUp", "Vanish"]
before += [f"Hit_{w}_{n:02d}" for w in ("Light", "Middle", "Heavy", "Critical") for n in range(1, 5)]
before += [f"{w}_{a}" for w in WEAPONS for a in ("Swing", "Light", "Middle", "Heavy", "Critical")]
before += [f"Skill{h}_{a}" for h in HEROES + TROUBLE for a in ("Start", "Hit")]
before += ["Trap_Smoke", "Trap_Bind", "Trap_Pit", "Trap_Quiz", "Trap_Paint", "Trap_Noise"]
enemies = [f"{e}_{a}" for e in "Ice Balloon Charm Ticket Map Glove Popcorn Sign".split() for a in "Appear Attack Hit Damage Skill Vanish".split()]
enemies += ["Boss_Appear", "Boss_Attack", "Boss_Skill", "Boss_Charge", "Boss_Vanish"]
after = "Eff_Regene Eff_Regene_Tick Eff_Shield Eff_Stun Eff_Slow Eff_Speed Eff_Critical Eff_Miss Eff_Down Eff_Revive".split()
after += [f"Shot_{s}_{a}" for s in "Star Night Flower Fang Laser Shuriken Bomb".split() for a in ("Start", "Fly", "Burst")]
after += ["SpBoss_" + a for a in "Appear Attack Skill Charge Roar Hit Down Vanish".split()]
sheet("SE_Battle", *(f"GAME_SE_05BTL_{n:04d}_{t}" for n, t in [*enumerate(before, 1), (500, "Eff_Recovery"), *enumerate(enemies, 601), (501, "Eff_Buff"), (502, "Eff_DeBuff"), *enumerate(after, 503)]))

# Special attacks: what is heard in this order, then the voices of those who take part
SPECIAL = "Cutin Charge Jump Slash Beam Burst Rain Finish Stars Bells".split()


def special(name, first, effects, voices, *more):
    sheet("SE_Sp_" + name, *(f"GAME_SE_05BTL_{first + i}_{t}" for i, t in enumerate(SPECIAL[:effects])), *more, *(f"GAME_VO_SpSkillUnique_{v}_01" for v in voices))


for i, (code, effects, heroes) in enumerate([("PEL", 4, HEROES[0:5]), ("ZOR", 4, HEROES[5:9]), ("VIZ", 4, HEROES[9:13]), ("QUE", 4, HEROES[13:16]), ("DOL", 4, HEROES[16:19]),
                                             ("MAR", 6, HEROES[19:21]), ("CMN", 10, [101, 102, 103]), ("Alice", 4, [104])]):
    special(code, 1000 + 20 * i, effects, [f"{h}{code}" for h in heroes])
for i, name in enumerate("002_Pirate 004_Magic 006_Halloween 1005_KungFu 1006_Hero 1007_NewYear 1008_Novastride 1009_Poren 1013_Anniv 1013_Distress".split()):
    star = name == "1008_Novastride"
    special("Event" + name, 2000 + 20 * i, 8 if star else 10, [f"{h}{name.split('_')[1]}" for h in HEROES[i:i + (5 if star else 4)]],
            *(["GAME_SE_07ADV_0198_Emo_Exclamation", "GAME_SE_07ADV_0239_Hatena"] if star else []))

# Effects of the stories. The numbers go by hundreds: 0 doors and steps, 1 things, 2 rides, 3 people, 4 nature, 5 fights, 6 magic, 7 machines, 8 feelings, 9 scenes
STORY = """
    Door_Open Door_Close Door_Slam Door_Knock Door_Bell Door_Slide Gate_Open Gate_Close Shutter_Open Shutter_Close Key_Turn Key_Lock Window_Open Window_Close Curtain Elevator
    Step_Walk Step_Run Step_Sneak Step_Stop Step_Grass Step_Gravel Step_Stairs Step_Heel Step_Crowd Step_Giant Jump Land Slip Fall Tumble Dash
    Paper Paper_Turn Pen_Write Stamp Book_Close Bag_Open Box_Open Box_Close Cup_Set Tea_Pour Drink Eat Plate Glass_Clink Glass_Break Coin Coins Switch Button Phone_Ring Phone_Pick
    Phone_Call Camera Broom Bucket Hammer Saw Drill Spray Balloon_Squeak Balloon_Pop Cloth
    Ride_Start Ride_Stop Coaster_Climb Coaster_Run Coaster_Brake Carousel Ferris_Wheel Gokart_Start Gokart_Run Gokart_Brake Teacup Swing Water_Ride Train_Whistle Train_Run Parade Organ
    Chime_Up Chime_Down Opening_Bell Closing_Bell Ticket Popcorn Ice_Cream Fountain Firework_Up Firework_Burst Firework_Many Lights_On Lights_Off
    Crowd Crowd_Cheer Crowd_Clap Crowd_Laugh Crowd_Murmur Crowd_Surprise Crowd_Children Mascot_Squeak Clown_Horn Drumroll
    Wind Wind_Strong Leaves Rain Rain_Strong Thunder Thunder_Far Sea River Waterdrop Splash Bubble Bird_Morning Bird_Wing Crow Owl Cicada Cricket Frog Dog Cat Horse Horse_Run Lion
    Elephant Monkey Sheep Bee Fire Night
    Hit_Light Hit_Middle Hit_Heavy Hit_Critical Slap Punch Kick Swing_Light Swing_Heavy Sword_Draw Sword_Clash Sword_Sheathe Arrow Shuriken Smoke_Bomb Explosion_Small Explosion
    Explosion_Far Beam Laser Shield Barrier Charge Transform Transform_End Magic_Start Magic_Light Magic_Dark Magic_Water Magic_Fire Magic_Wind Magic_Flower Magic_Star Magic_Vanish
    Magic_Appear Teleport Heal Curse Robot_Start Robot_Move Robot_Stop Robot_Error Computer Computer_Alarm Scan Hologram Machine_Run Machine_Break Spring Rocket
    Emo_Joy Emo_Laugh Emo_Smile Emo_Shy Emo_Love Emo_Heartbeat Emo_Sparkle Emo_Idea Emo_Proud Emo_Relief Emo_Sigh Emo_Sleep Emo_Yawn Emo_Exclamation Emo_Surprise Emo_Shock Emo_Sweat
    Emo_Panic Emo_Dizzy Emo_Angry Emo_Rage Emo_Sulk Emo_Sad Emo_Cry Emo_Gloom Emo_Scared Emo_Chill Emo_Silence Emo_Think Emo_Nod Emo_Shake Emo_Wink Emo_Music Emo_Hungry Emo_Sneeze
    Scene_Open Scene_Close Scene_Change Scene_Memory Scene_Dream Scene_Night Scene_Morning Title_Call Chapter_Start Chapter_End Choice_Open Choice_Select Correct Wrong Quiz
    Clock_Tick Clock_Bell School_Bell Stopwatch
    Hatena Hirameki Gaan Doki Kira Poyon Boyon Pikon Zuko Churin Dodon Tada Jan Uwaa Hyuu Gogogo Zaza Pafu Chan Dere Puni Kiran Gyu Pota Goron Fuwa""".split()
sheet("SE_ADV", *(f"ADV_SE_{n:03d}" for n in range(961) if n % 100 < 44 or 944 <= n <= 956 or n == 960), *(f"GAME_SE_07ADV_{i:04d}_{t}" for i, t in enumerate(STORY, 1)))

# Voices
ADDED = [9] * 2 + [10] * 7 + [11] * 6 + [12] * 6
for hero, added in zip(HEROES, ADDED):
    sheet(f"VO_ADV_{hero}", *numbered("VO_ADV_CMN_", 1, 12, 2))
    sheet(f"VO_ADV_{hero}_add", *numbered("VO_ADV_CMN_", 13, 12 + added, 2))
    sheet(f"VO_Birthday_{hero}", *numbered("VO_BIRTH_", 1, 25))
sheet("VO_ADV_CMN", *(f"VO_ADV_{who}_{n:02d}" for who in "101KKZ 102SRA 103KSK 104MYK 105MSM 106REI 107MNB 108YTD 109SIO 110SOR 801OJI 802CST 803MTR 804HRG".split() for n in range(1, 13)))
HERO, RANK = numbered("VO_HERO_", 1, 24), numbered("VO_RANK_", 1, 10)
BATTLE = numbered("VO_BATTLE_", 1, 16) + numbered("VO_BATTLE_", 101, 116)
for hero in HEROES:
    sheet(f"VO_Hero_{hero}", *HERO)
    sheet(f"VO_Rank_{hero}", *RANK)
for hero in [104, 105, 106, 107, 108] + HEROES + TROUBLE[:4]:
    sheet(f"VO_Battle_{hero}", *BATTLE)
CARDS = [0, 90, 51, 51, 69]                               # how many cards of each rarity have a voice
for rarity in (1, 2, 3, 4):
    for place, (hero, count) in enumerate(share(CARDS[rarity], HEROES)):
        if rarity == 4:                                  # three of the extra cards belong to late teams
            count = 4 if hero in (201, 202, 203, 501, 601, 701) else 3
        for n in range(1, count + 1):
            cues = [1, 2]
            if rarity == 4 and n == 1 or rarity == 3 and n == 1 or rarity == 2 and n == 1 and place < 7:
                cues += [3]                              # a greeting of its own
            if rarity == 4 or rarity == 3 and n == 2 and place < 12:
                cues += [4]                              # when it is drawn
            sheet(f"VO_Card_{rarity}0{hero}{n:03d}", *(f"VO_CARD_{c:03d}" for c in cues))
sheet("VO_Load", *numbered("VO_Load_", 1, 6))
sheet("VO_CMN", "VO_CMN_002", "VO_CMN_003", *numbered("VO_CMN_", 200, 234), *numbered("VO_CMN_", 300, 334))
sheet("VO_SpSkill", *numbered("VO_SpCMN_", 1, 42, 2))
sheet("VO_GeneralCharacter", "VO_SpCMN_01", "VO_SpCMN_02")
sheet("VO_HENSIN", *numbered("VO_HENSIN_", 1, 21))
sheet("VO_BattleTalk", *numbered("VO_TALK_", 1, 21))

ORDER = sorted(SHEETS, key=lambda name: name.lower().replace("_", " "))      # "_" comes before digits and letters
assert len(ORDER) == 789 and sum(map(len, SHEETS.values())) == 14429, (len(ORDER), sum(map(len, SHEETS.values())))
for name, number in {"BGM_ADV": 339, "BGM_Battle": 341, "BGM_Park": 360, "SE_ADV": 361, "SE_Battle": 362, "SE_Common": 363, "Sound_OnROM": 385, "VO_Battle_804": 458,
                     "VO_Card_40402003": 708, "VO_GeneralCharacter": 743, "VO_HENSIN": 744, "VO_Load": 766, "VO_SpSkill": 788}.items():
    assert ORDER.index(name) == number, (name, ORDER.index(name))
for name, cue, number in [("SE_Common", "BGM_Room", 67), ("SE_Common", "SE_Battle_Finish", 62), ("SE_Common", "SE_BattleLoad_Henshin", 155), ("SE_Battle", "GAME_SE_05BTL_0500_Eff_Recovery", 123),
                          ("SE_Battle", "GAME_SE_05BTL_0502_Eff_DeBuff", 178), ("SE_Scout", "GAME_SE_04SCO_0032_Result08_SSR", 32), ("SE_Deco", "Deco_009_Pull", 35),
                          ("BGM_Battle", "Battle_BGM_012", 11)]:
    assert SHEETS[name].index(cue) == number, (name, cue, SHEETS[name].index(cue))
assert [len(SHEETS[s]) for s in "BGM_ADV SE_ADV SE_Battle SE_Common SE_Deco SE_Scout Sound_OnROM".split()] == [37, 718, 218, 159, 59, 33, 53]

# MORE: the team Distress plays along as heroes do
for hero in TROUBLE:
    sheet(f"VO_Hero_{hero}", *HERO)
    sheet(f"VO_Rank_{hero}", *RANK)
    sheet(f"VO_ADV_{hero}", *numbered("VO_ADV_CMN_", 1, 12, 2))
    for rarity in (1, 2, 3, 4):
        sheet(f"VO_Card_{rarity}0{hero}001", *numbered("VO_CARD_", 1, 4))
for hero in TROUBLE[4:]:
    sheet(f"VO_Battle_{hero}", *BATTLE)

with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../resources/sound/catalogue.txt"), "w") as out:
    for name in ORDER + list(SHEETS)[len(ORDER):]:
        print(name, *SHEETS[name], file=out)
