/*
 * Holds values fixed at compile time: markers for no object, id ranges, quality levels, display
 * bits, colours and the file names of effects. Many colours exist twice, as hex digits for text
 * and as host::Color for drawing, and nothing ties the two together, so a change has to be made in
 * both. Static constexpr members are implicitly inline since C++17, so no .cpp has to define them.
 * The std::array members take their length from their initialisers, and their index rules differ
 * from one to the next.
 */
#pragma once
#include <array>

#include "worldmap/objects/constants/Rgb.h"

namespace SlgGame {

// Numbers, colours and names that the map and its screens share.
struct GameConst {
  // Zero marks no handle and no object, so a zeroed field already reads as invalid and no real one
  // may use 0.
  static constexpr int32_t INVALID_HANDLE = 0, INVALID_OBJECTID = 0, TEN_THOUSAND = 10000;
  // March ids are 64 bits wide. Cut down to int32_t, an id such as 4294967296 becomes 0 and would
  // pass for this marker.
  static constexpr int64_t INVALID_MARCHID = 0;
  // TEN_THOUSAND_FLOAT is one ten-thousandth, not ten thousand. Multiply by it to turn
  // ten-thousandths into a fraction: 2500 * 0.0001 is 0.25.
  static constexpr float TEN_THOUSAND_FLOAT = 0.0001f, LODDistThreshold = 25;
  static constexpr int32_t SimpleRenderIndex = 0, BigSceneRenderIndex = 1, EmptyRenderIndex = 2, OverdrawRenderCheckIndex = 3,
                           OverdrawRederIndex = 4;
  static constexpr int32_t MonsterFontNormalSize = 22, MonsterFontBigSize = 26, HeadFontNormalSize = 28, HeadFontBigSize = 30;
  static constexpr int32_t DefaultCastleModelId = 100, bountyTypeId = 2100, AllianceTrapColliderSize = 10;
  // Real qualities run from 1 to 6, and 0 stands for all of them. A table indexed directly by
  // quality needs seven slots.
  static constexpr int32_t QUALITY_ALL = 0, QUALITY_WHITE = 1, QUALITY_GREEN = 2, QUALITY_BLUE = 3, QUALITY_PURPLE = 4,
                           QUALITY_ORANGE = 5, QUALITY_RED = 6;
  // Each value but None is a single bit, so they can be combined: Lod1 | Dialog is 16 + 128 = 144.
  // Test None with == 0, because an & with it is always 0.
  static constexpr int32_t MainAreaShowHide_None = 0, MainAreaShowHide_Normal = 2, MainAreaShowHide_Fish = 4,
                           MainAreaShowHide_Fly = 8, MainAreaShowHide_Lod1 = 16, MainAreaShowHide_Lod2 = 32,
                           MainAreaShowHide_Lod3 = 64, MainAreaShowHide_Dialog = 128;
  // The kind of an id follows from its number of digits: five for rewards, six for items, seven
  // for heroes. Both ends are inclusive and the ranges touch without overlapping, so 99999 is a
  // reward and 100000 an item. Attribute ids in DefAttrType have six digits too, so the number
  // alone can't tell an attribute from an item.
  static constexpr int32_t REWARD_ID_MIN = 10000, REWARD_ID_MAX = 99999, ITEM_ID_MIN = 100000, ITEM_ID_MAX = 999999,
                           HERO_ID_MIN = 1000000, HERO_ID_MAX = 9999999;
  // Cell 3 starts at unit 12. Going back by integer division rounds toward zero, so both -1 / 4
  // and 1 / 4 give cell 0; negative positions need a floor instead.
  static constexpr int32_t AllianceGrid2World = 4;  // units to a cell of the alliances' grid
  // Success is this number and not 0, so compare with it rather than testing for zero.
  static constexpr int32_t Ret_OkCode = 100200;     // a server's reply that all went well

  static constexpr host::Color COLOR_SELF = Rgb(0x5A5A5A), COLOR_ENEMY = Rgb(0xFF040B), COLOR_MONSTER = Rgb(0xDEB60A);
  // Valid indices are 0 to 7, and operator[] doesn't check them. An index taken modulo size()
  // stays inside: 9 % 8 is 1, which gives 0xCBBC11. Adding a colour changes the size, and with it
  // what such an index picks.
  static constexpr std::array COLOR_ENEMYS{Rgb(0xD90C0C), Rgb(0xCBBC11), Rgb(0xFFFFFF), Rgb(0x38C8C8),
                                           Rgb(0x0BC30B), Rgb(0xD6214F), Rgb(0x6C1C5D), Rgb(0xDD7810)};
  // These follow the order of QUALITY_WHITE to QUALITY_RED. COLOR_WHITE is a light grey, 0xD8DCDF,
  // the same value as COLOR_COMMON_CONTENT; pure white is COLOR_TIP_WHITE_COMMON.
  static constexpr host::Color COLOR_WHITE = Rgb(0xD8DCDF), COLOR_GREEN = Rgb(0x35D453), COLOR_BLUE = Rgb(0x3397FE),
                               COLOR_PURPLE = Rgb(0xB84DEE), COLOR_ORANGE = Rgb(0xDD9F1B), COLOR_RED = Rgb(0xCE1A11);

  // Colours as digits for rich text, and as values. The two do not always agree.
  static constexpr const char *STR_COLOR_MINOR_CONTENT = "A4B2BF", *STR_COLOR_COMMON_CONTENT = "D8DCDF",
                              *STR_COLOR_WARM_CONTENT = "BFBFBF", *STR_COLOR_CONTENT = "F7F3E1",
                              *STR_COLOR_INTERACTION_CONTENT = "564A04", *STR_COLOR_TEXT_DARK = "0A3B4F",
                              *STR_COLOR_TEXT_LIGHT = "E4F2F5";
  static constexpr host::Color COLOR_MINOR_CONTENT = Rgb(0xA4B2BF), COLOR_COMMON_CONTENT = Rgb(0xD8DCDF),
                               COLOR_WARM_CONTEN = Rgb(0xBFBFBF), COLOR_MAIN_CONTENT = Rgb(0xF7F3FF),
                               COLOR_INTERACTION_CONTENT = Rgb(0x564A40), COLOR_TEXT_DARK = Rgb(0x0A3B4F),
                               COLOR_TEXT_LIGHT = Rgb(0xE4F2F5);
  // The strings are bare digits with no # or 0x in front, so markup that needs one must add it.
  static constexpr const char *STR_COLOR_TIP_YELLOW_LOW = "E3C250", *STR_COLOR_TIP_YELLOW_HIGH = "FEE78A",
                              *STR_COLOR_TIP_ORANGE_LOW = "D54812", *STR_COLOR_TIP_RED_HIGH = "FE582B",
                              *STR_COLOR_TIP_GREEN_COMMON = "0FF335", *STR_COLOR_TIP_WHITE_COMMON = "FFFFFF";
  // These six match the six strings above, digit for digit; keep them in step.
  static constexpr host::Color COLOR_TIP_YELLOW_LOW = Rgb(0xE3C250), COLOR_TIP_YELLOW_HIGH = Rgb(0xFEE78A),
                               COLOR_TIP_ORANGE_LOW = Rgb(0xD54812), COLOR_TIP_RED_HIGH = Rgb(0xFE582B),
                               COLOR_TIP_GREEN_COMMON = Rgb(0x0FF335), COLOR_TIP_WHITE_COMMON = Rgb(0xFFFFFF);
  // The _NEW names keep the role but not the hue: STR_COLOR_TIP_WHITE_COMMON_NEW is 564A40, a dark
  // brown. This group has no host::Color twins.
  static constexpr const char *STR_COLOR_TIP_RED_HIGH_NEW = "D54812", *STR_COLOR_TIP_YELLOW_HIGH_NEW = "B06E07",
                              *STR_COLOR_TIP_GREEN_COMMON_NEW = "109513", *STR_COLOR_TIP_WHITE_COMMON_NEW = "564A40",
                              *STR_COLOR_TIP_BLUE_COMMON = "37EAFF", *STR_COLOR_TIP_BLUE_HIGH = "3397FE";
  // In each pair the text is the dark colour and the shadow the light one.
  static constexpr const char *STR_COLOR_GRAY_BTN_TXT = "3B4143", *STR_COLOR_GRAY_BTN_TXT_SHADOW = "CDCDCD",
                              *STR_COLOR_BLUE_BTN_TXT = "2D5262", *STR_COLOR_BLUE_BTN_TXT_SHADOW = "80F9F5",
                              *STR_COLOR_YELLOW_BTN_TXT = "895429", *STR_COLOR_YELLOW_BTN_TXT_SHADOW = "FFE083",
                              *STR_COLOR_RED_BTN_TXT = "622E2D", *STR_COLOR_RED_BTN_TXT_SHADOW = "FFA07B";
  static constexpr host::Color COLOR_GRAY_BTN_TXT = Rgb(0x2D4343), COLOR_GRAY_BTN_TXT_SHADOW = Rgb(0xCDCDCD),
                               COLOR_BLUE_BTN_TXT = Rgb(0x2D5262), COLOR_BLUE_BTN_TXT_SHADOW = Rgb(0x80F9F5),
                               COLOR_YELLOW_BTN_TXT = Rgb(0x895429), COLOR_YELLOW_BTN_TXT_SHADOW = Rgb(0xFFE083),
                               COLOR_RED_BTN_TXT = Rgb(0x622E2D), COLOR_RED_BTN_TXT_SHADOW = Rgb(0xFFA07B);
  // These are digit strings too, though they lack the STR_ prefix.
  static constexpr const char *TASK_COMPLETE_TITLE = "FEE78A", *TASK_UNCOMPLETE_TITLE = "59E574";
  static constexpr const char *STR_COLOR_CASTLE_NAME_WHITE = "FFFFFF", *STR_COLOR_CASTLE_NAME_GREEN = "11CE35",
                              *STR_COLOR_CASTLE_NAME_BLUE = "37EAFF", *STR_COLOR_CASTLE_NAME_RED = "CE1A11";
  static constexpr const char *STR_COLOR_ALTAR_RED = "F51010", *STR_COLOR_ALTAR_BROWN = "56341E", *STR_COLOR_ALTAR_BLUE = "56341E";
  static constexpr const char *STR_COLOR_FamouseCityGarrison_RED = "F51010", *STR_COLOR_FamouseCityGarrison_ORANGE = "FEAF09",
                              *STR_COLOR_FamouseCityDeclare_BLUE = "017DDF", *STR_COLOR_FamouseCityDeclare_RED = "F51010",
                              *STR_COLOR_FamouseReward_GREEN = "0BE116";
  // Some of these digits are in lower case. A plain text comparison finds f51010 and the F51010
  // used above different, though the colour is the same.
  static constexpr const char *STR_COLOR_RoyalCityDeclare_BLUE = "3abffd", *STR_COLOR_RoyalCityDeclare_RED = "f51010",
                              *STR_COLOR_RoyalCityDeclare_GREEN = "0be116", *STR_COLOR_MonsterInvadeReward_RED = "AD0000",
                              *STR_COLOR_MonsterInvadeReward_GREEN = "286101";
  static constexpr const char* UIBuildingName_CrossColor = "f51010";

  // Over the map's objects: green for the player's own, blue for allies, red for enemies, white for the rest.
  static constexpr const char *UI3DHEAD_RED = "FF4A37", *UI3DHEAD_GREEN = "73FF00", *UI3DHEAD_BLUE = "1AECFF",
                              *UI3DHEAD_WHITE = "FFFFFF", *UI3DHEAD_YELLOW = "fee78a";
  // The same five colours as the strings above; change both together.
  static constexpr host::Color UI3DHEAD_COLOR_RED = Rgb(0xFF4A37), UI3DHEAD_COLOR_GREEN = Rgb(0x73FF00),
                               UI3DHEAD_COLOR_BLUE = Rgb(0x1AECFF), UI3DHEAD_COLOR_WHITE = Rgb(0xFFFFFF),
                               UI3DHEAD_COLOR_YELLOW = Rgb(0xFEE78A);

  // This goes in front of a name, whereas the low variants spelled out below carry _low before the
  // extension. Neither form can be derived from the other.
  static constexpr const char* LowEffectPrefix = "l_";
  static constexpr const char* EFFECT_BIRTH_MONSTER = "Eff_sence_birthsmoke_03.prefab";
  static constexpr const char* EFFECT_BIRTH_MONSTER_CITYBOSS = "eff_mc_bossbirth.prefab";
  static constexpr const char* EFFECT_City_MONSTER_FlyScore = "eff_mc_trail.prefab";
  static constexpr const char* EFFECT_City_MONSTER_FlyScoreBloom = "eff_mc_glitter.prefab";
  // This name and the next are a pair, normal and low, and so are the two CONTROL names. Each is
  // written out in full, so a renamed asset must be changed in both places.
  static constexpr const char* STR_PROETCT_EFFECT_NAME = "eff_mc_baohuzhao01.prefab";
  static constexpr const char* STR_PROETCT_EFFECT_NAME_LOW = "eff_mc_baohuzhao01_low.prefab";
  static constexpr const char* STR_PROETCT_EFFECT_NAME_CONTROL = "eff_mc_baohuzhao.prefab";
  static constexpr const char* STR_PROETCT_EFFECT_NAME_CONTROL_LOW = "eff_mc_baohuzhao_low.prefab";
  static constexpr const char* STR_PROETCT_EFFECT_NAME_Gate = "eff_scene_baohuzhao_guaiwu.prefab";
  static constexpr const char* STR_PROETCT_EFFECT_NAME_ArcherTower = "eff_scene_baohuzhao_02.prefab";
  static constexpr const char* STR_CHANGE_ALLIANCE_EFFECT_NAME = "Eff_scene_chengshiyizhu_01.prefab";
  static constexpr const char* STR_CHANGE_ALLIANCE_FLAG_EFFECT_NAME = "Eff_scene_chengshiyizhu_02.prefab";
  static constexpr const char* STR_OLD_ALLIANCE_FLAG_EFFECT_NAME = "Eff_scene_chengshiyizhu_03.prefab";
  static constexpr const char* STR_NEW_ALLIANCE_FLAG_EFFECT_NAME = "Eff_scene_chengshiyizhu_04.prefab";
  static constexpr const char* STR_PROETCT_FLAG_EFFECT_NAME = "eff_sj_xzdd_halo.prefab";
  static constexpr const char* STR_PROETCT_FLAG_EFFECT_NAME_My = "eff_cj_xzdzq11_qizi01.prefab";
  static constexpr const char* STR_PROETCT_FLAG_EFFECT_NAME_Other = "eff_cj_xzdzq11_qizi02.prefab";
  static constexpr const char* STR_INSTANCE_ATTACK_TARGET_EFFECT_NAME = "eff_scene_fuben_jian_01.prefab";
  static constexpr const char* EFFECT_INSTANCE_MONSTER_CREATE = "eff_scene_gn_guaiwuchuxian_01.prefab";
  static constexpr const char* EFFECT_OTHER_HERO_ENTER_INSTANCE = "eff_scene_gn_buduichuansong_01.prefab";
  static constexpr const char* ALLIANCE_FLAG_DEFAULT = "Alliance_default.png";
  static constexpr float SHOW_INSTANCE_OBJ_CREATE_EFFECT_TIME = 1.2f;
  // Names start at index 1, so the index equals the number in the name: [3] is
  // eff_mc_attacktrail03.prefab. The last valid index is 6.
  static constexpr std::array STR_ROYALCITY_POWERTOWER_FLY_NAMEACK{"",
                                                                   "eff_mc_attacktrail01.prefab",
                                                                   "eff_mc_attacktrail02.prefab",
                                                                   "eff_mc_attacktrail03.prefab",
                                                                   "eff_mc_attacktrail04.prefab",
                                                                   "eff_mc_attacktrail05.prefab",
                                                                   "eff_mc_attacktrail06.prefab"};
  // Indexed like the flight effects above, so one index picks a matching trail and hit. Lengthen
  // both arrays together.
  static constexpr std::array STR_ROYALCITY_POWERTOWER_ATTACK_NAMEACK{"",
                                                                      "eff_mc_attackhit01.prefab",
                                                                      "eff_mc_attackhit02.prefab",
                                                                      "eff_mc_attackhit03.prefab",
                                                                      "eff_mc_attackhit04.prefab",
                                                                      "eff_mc_attackhit05.prefab",
                                                                      "eff_mc_attackhit06.prefab"};
  // Counts from 0, unlike the two arrays above: [0] is list_icon_1.png. A fourth place has no icon
  // here, so check the index first.
  static constexpr std::array RankImgRes{"list_icon_1.png", "list_icon_2.png", "list_icon_3.png"};
  // The first four entries name points on a body; the fifth is a prefab. A loop over the points
  // must stop at 4, and the offsets below have only four entries as well.
  static constexpr std::array AllianceTrapBindLinkPoint{"P_LForearm", "P_RForearm", "P_LSpine", "P_RSpine",
                                                        "ecs_eff_dashijie_lightning.prefab"};
  // One offset in each quadrant around the centre, all at height 1 and equally far out: 1 * 1 +
  // 1.1 * 1.1 is 2.21, about 1.49 units.
  static constexpr std::array AllianceTrapLinkEffectOffset{host::Vec3{-1, 1, 1.1f}, host::Vec3{1.1f, 1, 1},
                                                           host::Vec3{-1.1f, 1, -1}, host::Vec3{1, 1, -1.1f}};
};

}  // namespace SlgGame
