/*
 * Gives the render layers their numbers and, in a table indexed by those numbers, their names. A
 * number and its place in the table have to agree, so a layer that moves must move in both. The
 * numbers run from 0 to 31, which fills a 32-bit mask with one bit for each layer; layer 31 takes
 * the top bit, so such a mask is best built from an unsigned 1.
 */
#pragma once
#include <string_view>

namespace SlgGame {

// The render layers of the game's scenes and templates.
struct LayerConst {
  // Numbers 3, 6 and 7 have no constant, and their names in the table are empty. Number 21 has two
  // constants, Layer_SubScene and Layer_CardBattle, so objects on either cannot be told apart by
  // layer, and the table knows it by the first name. At 20 and 28 the table says Layer_Fog and
  // Layer_MapTreeGrass, so a search there for Layer_BattleEffect, Layer_MapHomeWater or
  // Layer_CardBattle finds nothing; use the constants for these.
  static constexpr int Layer_Default = 0, Layer_TransparentFX = 1, Layer_IgnoreRaycast = 2, Layer_Water = 4, Layer_UI = 5,
                       Layer_FakeShadow = 8, Layer_World3DUI = 9, Layer_UIModel = 10, Layer_NoDrawUI = 11, Layer_MapGround = 12,
                       Layer_MapObject = 13, Layer_MapActor = 14, Layer_MapDecoration = 15, Layer_HomeObject = 16,
                       Layer_Dragable = 17, Layer_MapObjectOutLine = 18, Layer_World3DIcon = 19, Layer_BattleEffect = 20,
                       Layer_SubScene = 21, Layer_CardBattle = 21, Layer_SubSceneLit = 22, Layer_MapEffect = 23,
                       Layer_Home3DUI = 24, Layer_MapDecorationOutline = 25, Layer_MapWater = 26, Layer_StoryUI = 27,
                       Layer_MapHomeWater = 28, Layer_UIGuider = 29, Layer_CardBattleUI = 30, Layer_WaterShadow = 31;

  // As artists know them; two of them by older names.
  static constexpr std::string_view LayerNames[32] = {"Layer_Default",
                                                      "Layer_TransparentFX",
                                                      "Layer_IgnoreRaycast",
                                                      "",
                                                      "Layer_Water",
                                                      "Layer_UI",
                                                      "",
                                                      "",
                                                      "Layer_FakeShadow",
                                                      "Layer_World3DUI",
                                                      "Layer_UIModel",
                                                      "Layer_NoDrawUI",
                                                      "Layer_MapGround",
                                                      "Layer_MapObject",
                                                      "Layer_MapActor",
                                                      "Layer_MapDecoration",
                                                      "Layer_HomeObject",
                                                      "Layer_Dragable",
                                                      "Layer_MapObjectOutLine",
                                                      "Layer_World3DIcon",
                                                      "Layer_Fog",
                                                      "Layer_SubScene",
                                                      "Layer_SubSceneLit",
                                                      "Layer_MapEffect",
                                                      "Layer_Home3DUI",
                                                      "Layer_MapDecorationOutline",
                                                      "Layer_MapWater",
                                                      "Layer_StoryUI",
                                                      "Layer_MapTreeGrass",
                                                      "Layer_UIGuider",
                                                      "Layer_CardBattleUI",
                                                      "Layer_WaterShadow"};
};

}  // namespace SlgGame
