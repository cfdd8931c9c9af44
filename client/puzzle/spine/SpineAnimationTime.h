/*
 * Compile-time tables of seconds, one for how long an animation runs and one for the moment within
 * it at which something happens. Code that has to wait for an animation can read the number here
 * without a loaded skeleton. Some names stand in both structs with different values:
 * bonus_bomb_fire is 0.5333334 as a length and 0.2666667 as an event, so the struct decides what
 * is meant. The values are rounded, so compare times with >= or a tolerance, not with ==.
 */
#pragma once

namespace Chess::Common {

// How long the animations of the puzzle are, in seconds.
struct SpineAnimationTime {
  // A length of 0, as for bonus_bomb_drop, is a real value: a wait for it is over at once, and a
  // progress can't be divided by it.
  static constexpr float bonus_bomb_appear = 1.066667f, bonus_bomb_drop = 0, bonus_bomb_fire = 0.5333334f, bonus_bomb_idle = 2,
                         bonus_bomb_onland = 0.5f;
  static constexpr float bonus_col_appear = 1.066667f, bonus_col_click = 0.6666667f, bonus_col_drop = 0,
                         bonus_col_fire = 0.6666667f, bonus_col_idle = 2, bonus_col_onland = 0.5f;
  static constexpr float bonus_rainbow_appear = 0.5333334f, bonus_rainbow_appear2 = 1.333333f, bonus_rainbow_attack = 0.6f,
                         bonus_rainbow_disappear = 0.1666667f, bonus_rainbow_drop = 0, bonus_rainbow_fire = 0.1f,
                         bonus_rainbow_fit = 2.433333f, bonus_rainbow_idle = 0.9666666f, bonus_rainbow_ll_down = 0.5f,
                         bonus_rainbow_ll_left = 0.5f, bonus_rainbow_ll_right = 0.5f, bonus_rainbow_ll_up = 0.5f,
                         bonus_rainbow_onland = 0.5f;
  // Same lengths as bonus_col, except that appear is a thirtieth of a second shorter: 1.033333
  // against 1.066667.
  static constexpr float bonus_Row_appear = 1.033333f, bonus_Row_click = 0.6666667f, bonus_Row_drop = 0,
                         bonus_Row_fire = 0.6666667f, bonus_Row_idle = 2, bonus_Row_onland = 0.5f;
  static constexpr float Cell_default = 0;
  static constexpr float cell_editor_animation = 0;
  static constexpr float cell_match_scope_idle = 0;
  static constexpr float chip_attackChip_blow = 0.1666667f, chip_attackChip_fire = 0.5f, chip_attackChip_idle = 1,
                         chip_attackChip_onland = 1, chip_attackChip_path = 0.1333333f;
  static constexpr float chip_color_click = 0, chip_color_combine = 0.6666667f, chip_color_combine_normal = 0.3f,
                         chip_color_disappear = 0.2666667f, chip_color_drop = 0, chip_color_idle = 0, chip_color_onland = 0.4f,
                         chip_color_win = 0.6f, chip_color_win_1 = 0.2f, chip_color_win_2 = 0.6f;
  static constexpr float chip_crystal_disappear = 0.1666667f, chip_crystal_fire = 0.7333333f, chip_crystal_idle = 1.333333f,
                         chip_crystal_idle2 = 1.333333f, chip_crystal_onland = 1.333333f;
  static constexpr float editor_area_nbc_animation = 0, editor_area_nm_animation = 0, editor_area_normal_animation = 0,
                         editor_area_nr_animation = 0;
  static constexpr float editor_brithpoint_loop_animation = 0, editor_brithpoint_normal_animation = 0,
                         editor_brithpoint_weight_animation = 0;
  static constexpr float editor_gravity_animation = 0;
  static constexpr float spi_m3_combine_combine_h = 0.4f, spi_m3_combine_combine_v = 0.4f;
  static constexpr float spi_role_oldsoldier_word_broken = 0.5666667f, spi_role_oldsoldier_word_idle = 1.833333f,
                         spi_role_oldsoldier_word_in = 1.066667f, spi_role_oldsoldier_word_out = 0.3333333f,
                         spi_role_oldsoldier_word_stop = 0;
};

// When their events come.
struct SpineEventTime {
  // Half of the length under the same name: 0.2666667 of 0.5333334 seconds, so as much again
  // follows the event.
  static constexpr float bonus_bomb_fire = 0.2666667f;
  static constexpr float bonus_col_fire = 0.2333333f;
  // bonus_rainbow_fire falls on the very end of its 0.1 second animation, while
  // bonus_rainbow_fire_end is 0 and thus comes first in spite of its name.
  static constexpr float bonus_rainbow_fire_end = 0, bonus_rainbow_fire = 0.1f;
  static constexpr float bonus_Row_fire = 0.2333333f;
  static constexpr float chip_color_move = 0.1666667f, chip_color_appear = 0.3f, chip_color_fire = 0.2666667f;
  static constexpr float chip_crystal_fx = 0.2333333f, chip_crystal_fx_end = 0.6666667f;
  static constexpr float spi_m3_combine_back = 0.3f, spi_m3_combine_fire = 0.4f;
};

}  // namespace Chess::Common
