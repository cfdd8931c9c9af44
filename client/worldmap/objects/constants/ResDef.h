/*
 * Gathers the names and numbers by which the map and its screens refer to colours, prefabs,
 * images, effects and sounds. Nearly all are compile-time constants, so changing one means
 * rebuilding whatever includes this header. The exceptions are the getters at the end, defined in
 * ResDef.cpp, which read names from the parameters at run time. Names are C strings: compare their
 * text, because == on two const char* compares addresses. Effects come in two forms, names ending
 * in .prefab and the integer Effect_ ids, and the two can't be exchanged.
 */
#pragma once
#include <string>

#include "worldmap/objects/constants/Rgb.h"

namespace SlgGame {

// What assets, effects and sounds are called.
struct ResDef {
  // The status and health colours pass 0.5 as a second argument to Rgb; the plain colours from
  // EnemyColor on leave it out.
  static constexpr host::Color CollectionStatus_Green_Color = Rgb(0x92FF7D, 0.5f);
  static constexpr host::Color CollectionStatus_Blue_Color = Rgb(0x79CBFF, 0.5f);
  static constexpr host::Color CollectionStatus_Red_Color = Rgb(0xFFE87D, 0.5f);
  // The three health colours have images of the same names further down, Hp_Bai, Hp_Yellow and
  // Hp_Red.
  static constexpr host::Color Hp_Bai_Color = Rgb(0xFFFFFF, 0.5f);
  static constexpr host::Color Hp_Yellow_Color = Rgb(0xFF9200, 0.5f);
  static constexpr host::Color Hp_Red_Color = Rgb(0xB30000, 0.5f);
  // Not the red of GameConst::COLOR_ENEMY, which is 0xFF040B. A change to one leaves whatever uses
  // the other as it was.
  static constexpr host::Color EnemyColor = Rgb(0xE0230F);
  // A bright green, while GameConst::COLOR_SELF is the grey 0x5A5A5A; the two are not
  // interchangeable.
  static constexpr host::Color OwnColor = Rgb(0x2CEC2C);
  // Pure white, unlike GameConst::COLOR_WHITE, which is 0xD8DCDF.
  static constexpr host::Color WhiteColor = Rgb(0xFFFFFF);
  static constexpr host::Color MoveArmyLine = Rgb(0x0BC80B);
  static constexpr host::Color GreyStarColor = Rgb(0x2E5E6F);
  static constexpr host::Color WhiteStarColor = Rgb(0xC8BB77);
  // Red, green and blue here also differ from COLOR_RED, COLOR_GREEN and COLOR_BLUE in GameConst;
  // for instance 0xBE1900 against 0xCE1A11.
  static constexpr host::Color RedColor = Rgb(0xBE1900);
  static constexpr host::Color GreenColor = Rgb(0x32A41B);
  static constexpr host::Color BlueColor = Rgb(0x00A3CE);

  static constexpr const char* EFFECT_UI_TEC_ROUND_RESEARCHING = "Eff_UI_keji_anniu_yanfazhong_02.prefab";
  // How collecting is shown depends on the resource: wood and crystal have an effect, ore a change
  // of animation, and food both. Code that treats the four alike must allow for the missing parts.
  static constexpr const char* EFFECT_RES_WOOD_STATE_COLLECTING = "Eff_scene_famuchang_on.prefab";
  // An animation's name, not a file, so it has no extension. Food switches between slow and fast.
  static constexpr const char* ANIM_RES_FOOD_STATE_NORMAL = "slow";
  static constexpr const char* ANIM_RES_FOOD_STATE_COLLECTING = "fast";
  static constexpr const char* EFFECT_RES_FOOD_STATE_COLLECTING = "Eff_scene_nongchang_on.prefab";
  static constexpr const char* EFFECT_RES_CRYSTAL_STATE_COLLECTING = "Eff_scene_shuijingkuangchang_01.prefab";
  // Ore uses other animation names than food, so the food names can't be reused for it.
  static constexpr const char* ANIM_RES_ORE_STATE_NORMAL = "idle";
  static constexpr const char* ANIM_RES_ORE_STATE_COLLECTING = "gongzuo";
  static constexpr const char* EFFECT_BTN_FISHING = "UI_BtnFishing_diaji.prefab";
  static constexpr const char* EFFECT_BTN_AUTO = "UI_BtnAuto_zidong.prefab";

  // Integer ids, listed out of numerical order; the highest here is 1042. A gap such as 1004 to
  // 1019 doesn't show that a number is free. The castle's protection has two ids, 1038 with an
  // opening animation and 1039 without, and the caller picks one.
  static constexpr int32_t Effect_MoveCityIn = 1000, Effect_MoveCityOut = 1001, Effect_MoveCityBind = 1022,
                           Effect_CastleFire = 1002, Effect_CastleSmoke = 1003, Effect_BuildDragEnd = 1020,
                           Effect_BuildLevelUp = 1021, Effect_BarrackIdle = 1024, Effect_CommonClick = 1037,
                           Effect_CastleProtect_WithOpenAnim = 1038, Effect_CastleProtect = 1039, Effect_HeroUpgrade = 1040,
                           Effect_HeroPromote = 1041, Effect_TreasureHunt = 1042;
  // ROAD_BUILDING_ID has the same six-digit shape as the city attributes in DefAttrType, where
  // 300111 is CITY_FoodOutputAdd. It is a building's number, so don't mix the two kinds of id.
  static constexpr int32_t TestResMineModelId = 200, ROAD_BUILDING_ID = 300101;

  // Sound ids, not in numerical order, and some are shared: 29 is both AUDIOL_TALENT_SWITCH and
  // AUDIO_UIOPEN_ID, and 260 and 261 serve hero levels and hero skills alike. Two names with one
  // number can't both be cases of a switch. The click sounds for a resource at rest and while
  // being collected have no fixed distance: food goes from 480 to 484, crystal from 481 to 483,
  // wood from 482 to 485 and ore from 486 to 487. Pick them by name, never by adding an offset.
  static constexpr int32_t AUDIOL_LOGIN_ID = 10001, AUDIOL_CREATE_ID = 10002, AUDIO_INNERCITY_HUMAN = 10003, AUDIOL_MAP_ID = 10007,
                           AUDIOL_CLICK_NORMAL = 1, AUDIOL_TO_INSIDE = 25, AUDIOL_TALENT_SWITCH = 29, AUDIOL_TO_OUTSIDE = 57,
                           AUDIOL_DAY_ID = 54, AUDIOL_NIGHT_ID = 55, AUDIO_UIOPEN_ID = 29, AUDIO_UICLOSE_ID = 28,
                           AUDIO_RECRUIT_OPEN = 34, AUDIO_RECRUIT_CHOOSE = 35, AUDIO_RECRUIT_SLIDER = 44,
                           AUDIO_RECRUIT_ADDPLUS = 45, AUDIO_AS_MapReturn01 = 56, AUDIO_Voice_CMHreoExpedition01 = 49,
                           AUDIO_ARMY_MARCHING = 50, AUDIO_Voice_CMHreoOrder01 = 51, AUDIO_Voice_CMHreoOrder02 = 52,
                           AUDIO_Voice_CMHreoOrder03 = 53, AUDIO_UI_SEARCH_BACK = 71, AUDIO_UI_CMChoosingMyArmy = 73,
                           AUDIO_UI_CMGetSoldiers = 74, AUDIO_UI_MapBattleVictory = 75, AUDIO_UI_MapCityDestroy = 77,
                           AUDIO_UI_CMMapChoosingOPUI = 78, AUDIO_UI_CMBarracksTrain = 79, AUDIO_MARCHTARGET = 92,
                           AUDIO_HOME_MATRIX_ATTACK = 131, AUDIO_ALTAR_FIREWORK_LAND_WHITE_GREEN = 190,
                           AUDIO_ALTAR_FIREWORK_LAND_PURPLE = 191, AUDIO_BUILDING_CLICK = 195, AUDIO_BUILD_LEVEL_UP_COMPLETE = 196,
                           AUDIO_BUILD_LEVEL_UP_WAV = 197, AUDIO_BUILD_LEVEL_UP_IMMEDIATE = 199, AUDIO_BUILD_DRAG_END = 203,
                           AUDIO_BUILD_RES_COLLECT_WOOD = 204, AUDIO_BUILD_RES_COLLECT_FOOD = 205,
                           AUDIO_BUILD_RES_COLLECT_ORE = 206, AUDIO_TASK_GET_BONUS = 245, AUDIO_BUILD_RES_COLLECT_CRYSTAL = 207,
                           AUDIO_BUILD_RES_COLLECT_DIAMOND = 208, AUDIO_BUILD_RESEARCHING_CLICK = 211,
                           AUDIO_BUILD_RESEARCH_COMPLETE = 212, AUDIO_BUILD_RESEARCH_COLLECT = 214,
                           AUDIO_ALTAR_FIREWORK_LAND_BLUE = 216, AUDIO_ALTAR_FIREWORKD_LAND_ORANGE = 217,
                           AUDIO_UI_MAPINVESTIGATE = 226, AUDIO_PRE_WARNING_FIGHT = 225, AUDIO_UI_MAPGETINVESTIGATEMESSAGE = 227,
                           AUDIO_UI_COMMON_SHARE = 228, AUDIO_UI_COMMON_BOOKMARK = 230, AUDIO_BUILD_ZOOM_IN_OUT = 233,
                           AUDIO_BUILD_LEVEL_UP_MP3 = 240, AUDIO_BUILD_START_DRAG = 246, AUDIO_ALTAR_START_SUMMON = 254,
                           AUDIO_FA_HERO_CLICK = 255, AUDIO_RECRUIT_MAIN = 257, AUDIO_HERO_MAIN = 258,
                           AUDIO_HERO_LEVELUP_ITEM_USE = 260, AUDIO_HERO_LEVELUP_CHANGE = 261, AUDIO_HERO_PROMOTE_STAR = 262,
                           AUDIO_HERO_PROMOTE_STAGE = 263, AUDIO_HERO_LEVELUP_EAT_START = 276, AUDIO_ALTAR_START_FIREWORK = 278,
                           AUDIO_HOSPITAL_COLLECTION = 279, AUDIO_CREATEROLE_BGM_HUMAN = 236, AUDIO_CREATEROLE_BGS_HUMAN = 281,
                           AUDIO_CREATEROLE_BGM_ORC = 238, AUDIO_CREATEROLE_BGM_ELF = 237, AUDIO_CREATEROLE_BGM_UD = 239,
                           AUDIO_HERO_ALTAR_BGM = 252, AUDIO_HERO_SKILL_USE_EXP_ITEM = 260, AUDIO_HERO_SKILL_LEVEL_UP = 261,
                           AUDIO_BUILD_CREATE_BUILD = 280, AUDIO_INNERCITY_BGM_ELF = 315, AUDIO_INNERCITY_BGM_ORC = 365,
                           AUDIO_FIGHTING_BGM = 376, AUDIO_EXPLORE_FOG = 377, AUDIO_WORLD_FOOD_CLICK = 480,
                           AUDIO_WORLD_CRYSTAL_CLICK = 481, AUDIO_WORLD_WOOD_CLICK = 482, AUDIO_WORLD_ORE_CLICK = 486,
                           AUDIO_WORLD_CRYSTAL_COLLECTING_CLICK = 483, AUDIO_WORLD_FOOD_COLLECTING_CLICK = 484,
                           AUDIO_WORLD_WOOD_COLLECTING_CLICK = 485, AUDIO_WORLD_ORE_COLLECTING_CLICK = 487,
                           AUDIO_MONSTER_CLICK = 488, AUDIO_HUMAN_MATRIX_CLICK = 489, AUDIO_ELF_MATRIX_CLICK = 490,
                           AUDIO_ORC_MATRIX_CLICK = 491, AUDIO_FIGHTING_START = 492, AUDIO_ALTAR_REWARD = 495,
                           AUDIO_ASSISTANCE_REINFORCE = 505, AUDIO_HOME_EXTENTION_SHORT = 507, AUDIO_TIMELINE_JOIN_ARMY = 633,
                           AUDIO_TRANSMISSION_LOOP = 500201, AUDIO_TRANSMISSION_IN = 500202, AUDIO_TRANSMISSION_OUT = 500203,
                           AUDIO_LM1V1_FLYSTAR = 500112;

  // Called ids, these four are file names ending in .asset, so they don't fit where a numeric
  // skill id is expected.
  static constexpr const char* HeroReliveOkSkillId = "hero_fuhuo.asset";
  static constexpr const char* HeroLevelUpSkillId = "hero_levelup_scene.asset";
  static constexpr const char* NPCLikeGiftSkillId = "npc_gift_like.asset";
  static constexpr const char* NPCDislikeGiftSkillId = "npc_gift_dislike.asset";
  // The name has two extensions. Code that cuts at the last dot gets BigMap_detour.navmesh, not
  // BigMap_detour.
  static constexpr const char* WorldNavDataFileName = "BigMap_detour.navmesh.bytes";
  // A coloured march line has three pieces, a beginning, a body and an end, each in the same five
  // colours. White is the one without a suffix: marchline_begin.prefab, not
  // marchline_begin_white.prefab. Code that builds names from a colour must treat it apart.
  static constexpr const char* MarchLine_Begin_White = "marchline_begin.prefab";
  static constexpr const char* MarchLine_Begin_Green = "marchline_begin_green.prefab";
  static constexpr const char* MarchLine_Begin_Red = "marchline_begin_red.prefab";
  static constexpr const char* MarchLine_Begin_Blue = "marchline_begin_blue.prefab";
  static constexpr const char* MarchLine_Begin_Yellow = "marchline_begin_yellow.prefab";
  // Take the end in the same colour as the beginning and the body, or the line changes colour
  // along its way.
  static constexpr const char* MarchLine_End_White = "marchline_end.prefab";
  static constexpr const char* MarchLine_End_Green = "marchline_end_green.prefab";
  static constexpr const char* MarchLine_End_Red = "marchline_end_red.prefab";
  static constexpr const char* MarchLine_End_Blue = "marchline_end_blue.prefab";
  static constexpr const char* MarchLine_End_Yellow = "marchline_end_yellow.prefab";
  // Here blue comes before red, the reverse of the beginnings and ends. That matters if the three
  // groups are copied into tables read by position.
  static constexpr const char* MarchLine_White = "marchline_white.prefab";
  static constexpr const char* MarchLine_Green = "marchline_green.prefab";
  static constexpr const char* MarchLine_Blue = "marchline_blue.prefab";
  static constexpr const char* MarchLine_Red = "marchline_red.prefab";
  static constexpr const char* MarchLine_Yellow = "marchline_yellow.prefab";
  static constexpr const char* Alnc_BuildingArea = "AlncBuildingArea.prefab";
  // The same prefab as Alnc_BuildingArea, so switching from one name to the other loads nothing
  // different.
  static constexpr const char* Alnc_BuildingArea_Fail = "AlncBuildingArea.prefab";
  // A second set of line pieces, with start, body and end but no colours in the names. Don't mix
  // it with the coloured set above.
  static constexpr const char* MarchLine_Line_Start = "marchline_line_start.prefab";
  static constexpr const char* MarchLine_Line = "marchline_line.prefab";
  static constexpr const char* MarchLine_Line_End = "marchline_line_end.prefab";
  static constexpr const char* MarchLine_FlyPoint = "marchline_flypoint.prefab";
  // The drag has its own prefabs for its beginning, end, loop and confirmation, again in one
  // version without colour.
  static constexpr const char* MarchLine_Drag_Begin = "marchline_drag_begin.prefab";
  static constexpr const char* MarchLine_Drag_End = "marchline_drag_end.prefab";
  static constexpr const char* MarchLine_Drag_Loop = "marchline_drag_loop.prefab";
  static constexpr const char* MarchLine_Drag_Yes = "marchline_drag_yes.prefab";
  // Numbered from 1 to 6 as separate constants, not an array. A random pick from 0 to 5 needs 1
  // added and a table or switch to reach the name.
  static constexpr const char* Market_Expression1 = "market_expression1.prefab";
  static constexpr const char* Market_Expression2 = "market_expression2.prefab";
  static constexpr const char* Market_Expression3 = "market_expression3.prefab";
  static constexpr const char* Market_Expression4 = "market_expression4.prefab";
  static constexpr const char* Market_Expression5 = "market_expression5.prefab";
  static constexpr const char* Market_Expression6 = "market_expression6.prefab";
  static constexpr const char* IconHomeAllianceIconHelpTips = "icon_home_alliance_icon_help_tips.png";
  // The spelling is part of the file's name. To change it here, rename the asset too, or the
  // lookup fails; the same goes for the other unusual spellings below.
  static constexpr const char* IconHomeAllianceBuildinngHelpTips = "icon_home_alliance_buildinng_help_tips.png";
  static constexpr const char* IconHomeSmithForging = "icon_home_smith_forging.png";
  static constexpr const char* EffectMarchState_Fighting = "effect_march_state_fighting.prefab";
  static constexpr const char* EffectMarchState_HeroFighting = "effect_march_state_hero_fighting.prefab";
  static constexpr const char* EffectBeiJi_Fighting = "effect_bei_ji_fighting.prefab";
  // The one Hud_IconState_ name whose file doesn't follow the hud_icon_state_ pattern, so file
  // names can't be worked out from the state's name.
  static constexpr const char* Hud_IconState_Marching = "hud_icon_xingjun.png";
  // Fighting has two forms, this prefab and the image after it. They are different kinds of asset,
  // so one can't be loaded in place of the other.
  static constexpr const char* Hud_IconState_Fighting_Eff = "hud_icon_state_fighting_eff.prefab";
  static constexpr const char* Hud_IconState_Fighting = "hud_icon_state_fighting.png";
  // A march's state in MapObjConst is a set of bits, and several may be on: MSB_Going |
  // MSB_Fighting is 2 + 8 = 10. Code that shows a single icon has to decide which bit comes first.
  static constexpr const char* Hud_IconState_Collecting = "hud_icon_state_collecting.png";
  static constexpr const char* Hud_IconState_Staying = "hud_icon_state_staying.png";
  static constexpr const char* Hud_IconState_Scouting = "hud_icon_state_scouting.png";
  // No MSB_ bit bears this name. The nearest number is the purpose MOT_GOHOME, which is 0 and so
  // must be tested with == and not with &.
  static constexpr const char* Hud_IconState_Backing = "hud_icon_state_backing.png";
  static constexpr const char* Hud_IconState_Idle = "hud_icon_state_idle.png";
  static constexpr const char* Hud_IconState_Dead = "hud_icon_state_dead.png";
  static constexpr const char* Hud_IconState_Rallying = "hud_icon_state_rallying.png";
  static constexpr const char* Hud_IconState_Fishing = "hud_icon_state_fishing.png";
  static constexpr const char* Hud_IconState_Archeologying = "hud_icon_state_archeologying.png";
  static constexpr const char* Hud_IconState_Goodsing = "hud_icon_state_goodsing.png";
  static constexpr const char* Hud_IconState_LoadGoodsing = "hud_icon_state_load_goodsing.png";
  static constexpr const char* Hud_IconState_Flying = "hud_icon_state_flying.png";
  static constexpr const char* Main_IconStatus_DuiHua = "main_icon_status_dui_hua.png";
  static constexpr const char* Main_IconStatus_KaoGu = "main_icon_status_kao_gu.png";
  static constexpr const char* Main_IconStatus_DengTa = "main_icon_status_deng_ta.png";
  static constexpr const char* Main_IconStatus_DiaoYu = "main_icon_status_diao_yu.png";
  // The Main_ icons don't cover all that the Hud_ ones do: there is none for Marching, Idle, Dead,
  // Rallying or Flying. Code that maps a state to this set needs an answer for those.
  static constexpr const char* Main_IconStatus_Collecting = "main_icon_status_collecting.png";
  static constexpr const char* Main_IconStatus_Fighting = "main_icon_status_fighting.png";
  static constexpr const char* Main_IconStatus_Backing = "main_icon_status_backing.png";
  static constexpr const char* Main_IconStatus_Staying = "main_icon_status_staying.png";
  static constexpr const char* Main_IconStatus_Fishing = "main_icon_status_fishing.png";
  static constexpr const char* Main_IconStatus_Archeology = "main_icon_status_archeology.png";
  static constexpr const char* Main_IconStatus_Scouting = "main_icon_status_scouting.png";
  // The backgrounds come in red, green, blue and grey, in this set and in the BgOther set below. A
  // new colour belongs in both, so that either set can answer for it.
  static constexpr const char* Main_IconStatusBg_Red = "main_icon_status_bg_red.png";
  static constexpr const char* Main_IconStatusBg_Green = "main_icon_status_bg_green.png";
  static constexpr const char* Main_IconStatusBg_Blue = "main_icon_status_bg_blue.png";
  static constexpr const char* Main_IconStatusBg_Grey = "main_icon_status_bg_grey.png";
  static constexpr const char* Main_IconStatusBgOther_Red = "main_icon_status_bg_other_red.png";
  static constexpr const char* Main_IconStatusBgOther_Green = "main_icon_status_bg_other_green.png";
  static constexpr const char* Main_IconStatusBgOther_Blue = "main_icon_status_bg_other_blue.png";
  static constexpr const char* Main_IconStatusBgOther_Grey = "main_icon_status_bg_other_grey.png";
  static constexpr const char* MainHeroBgGreen = "main_hero_bg_green.png";
  static constexpr const char* Hp_Bai = "hp_bai.png";
  static constexpr const char* Hp_Yellow = "hp_yellow.png";
  static constexpr const char* Hp_Red = "hp_red.png";
  // The order here is crystal, food, ore, wood. City output ids in DefAttrType number them food 1,
  // wood 2, ore 3 and crystal 4, so a variant digit can't serve as a position in this list.
  static constexpr const char* Item_Resource_Crystal_01 = "item_resource_crystal_01.png";
  static constexpr const char* Item_Resource_Food_01 = "item_resource_food_01.png";
  static constexpr const char* Item_Resource_Ore_01 = "item_resource_ore_01.png";
  static constexpr const char* Item_Resource_Wood_01 = "item_resource_wood_01.png";
  // Frames exist for green to orange, which are qualities 2 to 5 in GameConst. White (1) and red
  // (6) have none, and the caller must choose a substitute.
  static constexpr const char* HeroHeadFrame_Squre_Icon_Green = "hero_head_frame_squre_icon_green.png";
  static constexpr const char* HeroHeadFrame_Squre_Icon_Blue = "hero_head_frame_squre_icon_blue.png";
  static constexpr const char* HeroHeadFrame_Squre_Icon_Purple = "hero_head_frame_squre_icon_purple.png";
  static constexpr const char* HeroHeadFrame_Squre_Icon_Orange = "hero_head_frame_squre_icon_orange.png";
  // A rally item takes three assets for its side: background, light effect and count background.
  // Choose all three by the same test, alliance or enemy, so that the sides don't mix. The light
  // effect is a prefab and the other two are images.
  static constexpr const char* Rally_Item_Bg_Alliance = "rally_item_bg_alliance.png";
  static constexpr const char* Rally_Item_Bg_Enemy = "rally_item_bg_enemy.png";
  static constexpr const char* Rally_Item_LightEffect_Alliance = "rally_item_light_effect_alliance.prefab";
  static constexpr const char* Rally_Item_Count_Bg_Alliance = "rally_item_count_bg_alliance.png";
  static constexpr const char* Rally_Item_Count_Bg_Enemy = "rally_item_count_bg_enemy.png";
  static constexpr const char* Rally_Item_LightEffect_Enemy = "rally_item_light_effect_enemy.prefab";
  // The colours of text and shadow for blue, red and yellow buttons are in GameConst. It has a
  // grey pair as well, for which there is no background here.
  static constexpr const char* BtnBgBlue = "btn_bg_blue.png";
  static constexpr const char* BtnBgRed = "btn_bg_red.png";
  static constexpr const char* BtnBgYellow = "btn_bg_yellow.png";
  static constexpr const char* ImgGudgeSatisfy = "img_gudge_satisfy.png";
  static constexpr const char* ImgGudgeDisssatisfy = "img_gudge_disssatisfy.png";
  // The icon's effect is split into a front and a back prefab, so showing it whole takes both.
  static constexpr const char* EffectSkillUpgrade_IconFront = "effect_skill_upgrade_icon_front.prefab";
  static constexpr const char* EffectSkillUpgrade_IconBack = "effect_skill_upgrade_icon_back.prefab";
  static constexpr const char* EffectSkillUpgrade_Click = "effect_skill_upgrade_click.prefab";
  static constexpr const char* EffectSkillUpgrade_UseItem = "effect_skill_upgrade_use_item.prefab";
  static constexpr const char* EffectSkillUpgrade_AddExp = "effect_skill_upgrade_add_exp.prefab";
  static constexpr const char* EffectSkillUpgrade_ExpLvUp = "effect_skill_upgrade_exp_lv_up.prefab";
  static constexpr const char* EffectVillageGift_FameSlider = "effect_village_gift_fame_slider.prefab";
  static constexpr const char* EffectVillageGift_FameCount = "effect_village_gift_fame_count.prefab";
  static constexpr const char* EffectVillageGift_Critical = "effect_village_gift_critical.prefab";
  static constexpr const char* EffectVillageGift_Expression = "effect_village_gift_expression.prefab";
  static constexpr const char* StrongholdIcon_Protect = "stronghold_icon_protect.png";
  static constexpr const char* StrongholdIcon_Attackable = "stronghold_icon_attackable.png";
  // The opposite of Like is Disgusting here but Dislike in the gift skills above, so a search for
  // one word misses the other.
  static constexpr const char* NpcItemAttitude_Like = "npc_item_attitude_like.png";
  static constexpr const char* NpcItemAttitude_Disgusting = "npc_item_attitude_disgusting.png";
  // A file name here follows from the constant's own, with the words in lower case and joined by
  // underscores. The string is what counts when loading, so renaming the constant alone is
  // harmless.
  static constexpr const char* RedDotFunBtnSprite_Transport = "red_dot_fun_btn_sprite_transport.png";
  static constexpr const char* RedDotFunBtnSprite_Rally = "red_dot_fun_btn_sprite_rally.png";
  static constexpr const char* RedDotFunBtnSprite_ExploreGift_Village = "red_dot_fun_btn_sprite_explore_gift_village.png";
  static constexpr const char* RedDotFunBtnSprite_ExploreGift_City = "red_dot_fun_btn_sprite_explore_gift_city.png";
  static constexpr const char* RedDotFunBtnSprite_ActiveLighthouse = "red_dot_fun_btn_sprite_active_lighthouse.png";
  static constexpr const char* RedDotFunBtnSprite_AllianceZoruvHelp = "red_dot_fun_btn_sprite_alliance_zoruv_help.png";
  static constexpr const char* RedDotFunBtnSprite_TreasureHunt = "red_dot_fun_btn_sprite_treasure_hunt.png";
  // Of the seven kinds that have a button sprite, just three have a tips sprite: the two explore
  // gifts and the lighthouse. For the other four the caller must do without.
  static constexpr const char* RedDotFunTipsSprite_ExploreGift_Village = "red_dot_fun_tips_sprite_explore_gift_village.png";
  static constexpr const char* RedDotFunTipsSprite_ExploreGift_City = "red_dot_fun_tips_sprite_explore_gift_city.png";
  static constexpr const char* RedDotFunTipsSprite_ActiveLighthouse = "red_dot_fun_tips_sprite_active_lighthouse.png";

  // From the parameters; at the lowest quality these five have lighter ones.
  static const std::string& GetBeAttackedEffectString();
  // Each of the five needs two parameters, here BurnEffect and BurnEffect_low. Ask again after the
  // quality changes, because a name kept from before still belongs to the old level.
  static const std::string& GetBurnEffectName();
  static const std::string& GetSmokeEffectName();
  static const std::string& GetProtectEffectName();
  // Has its own pair of keys, CrossProtectEffect and CrossProtectEffect_low; changing
  // ProtectEffect doesn't affect it.
  static const std::string& GetCrossProtectEffectName();
  // Reads one key at every quality, so adding a parameter with _low at its end would have no
  // effect unless ResDef.cpp is changed as well. The same holds for the hacker effect.
  static const std::string& GetNuclearEffectName();
  static const std::string& GetHackerEffectName();
};

}  // namespace SlgGame
