/*
 * Builds the one shared set of tuning values at the first call of Instance() and fills its effect
 * tables, which are keyed by chip id.
 */
#include "puzzle/basics/Match3Config.h"

namespace Assets::AOTAssembly::Game::Link {

Match3Config& Match3Config::Instance() {
  // Never deleted, so references to it stay valid even while other static objects are destroyed at
  // exit.
  static auto* instance = new Match3Config;
  return *instance;
}

Match3Config::Match3Config() {
  using Names = std::vector<std::string>;
  DestroyChipEffect = {{1, "hit_blue_1"}, {2, "hit_green"}, {3, "hit_pink"}, {4, "hit_blue_2"}, {5, "hit_red"}, {6, "hit_yellow"}};
  DestroyChipDefaultEffect = {{1, "match/Chips/fx_m3_chips_destroy_blue"},
                              {2, "match/Chips/fx_m3_chips_destroy_green"},
                              {3, "match/Chips/fx_m3_chips_destroy_orange"},
                              {4, "match/Chips/fx_m3_chips_destroy_purple"},
                              {5, "match/Chips/fx_m3_chips_destroy_red"},
                              {6, "match/Chips/fx_m3_chips_destroy_yellow"},
                              {44, "fx_icelayer"}};
  // Names(5) makes five entries without a name, as many as box has below; Names(2) goes with the
  // two effects of 17 in the same way.
  BlockIdleAnimName = {{16, Names(5)}, {49, Names(5)}, {17, Names(2)}, {19, {"stop1", "stop2"}}};
  Names box = {"effect_box_1", "effect_box_2", "effect_box_3", "effect_box_4", "effect_box_5"};
  // Names(2, text) repeats one text twice, so both indices give the same effect.
  DestroyBlockEffect = {{16, box},
                        {49, box},
                        {17, Names(2, "effect_element_ice_2")},
                        {19, Names(2, "effect_rope")},
                        {86, {"fx_box"}},
                        {14, {"fx_cookie_3"}}};
  PressChipEffect[17] = {"effect_element_ice_1", "effect_element_ice_2"};
}

}  // namespace Assets::AOTAssembly::Game::Link
