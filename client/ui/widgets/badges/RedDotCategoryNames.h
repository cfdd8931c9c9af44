/*
 * Builds the strings that name nodes in the badge tree. A ':' begins a new level, so a longer path
 * lies below the shorter one it starts with, and its count goes into that one's. Whoever sets a
 * count and whoever listens must use the same string. The tree makes a missing node on demand, so
 * a wrong path gives an empty badge and no error.
 */
#pragma once
#include "host/base/Format.h"

namespace SlgGame {

// Paths in the tree of badges.
struct RedDotCategoryNames {
  static std::string Mail() { return "Mail"; }
  static std::string Item() { return "Item"; }
  // Page 2 gives "Item:Page2", a child of Item().
  static std::string ItemPage(int32_t page) { return Format("Item:Page{0}", page); }
  static std::string Shop() { return "Shop"; }
  // The count also reaches the node "Transport", for which no method here gives the path.
  static std::string TransportEvent(int64_t id) { return Format("Transport:Event{0}", id); }
  static std::string Build() { return "Build"; }
  static std::string Alliance() { return "Alliance"; }
  // A ':' inside `fun` would add a level, as the whole string is split later.
  static std::string AllianceFun(std::string_view fun) { return Format("Alliance:Fun{0}", fun); }
  // Lies one level deeper than AllianceFun: its parent is "Alliance:FunTerritory", the same node
  // as AllianceFun("Territory").
  static std::string AllianceTerritoryFun(std::string_view fun) { return Format("Alliance:FunTerritory:{0}", fun); }
  static std::string Hero() { return "Hero"; }
  static std::string HeroId(int32_t id) { return Format("Hero:Id{0}", id); }
  // This and the next three are siblings below HeroId(id). Counts of 1 and 2 in two of them add up
  // to 3 there, and go on to Hero().
  static std::string HeroPromoteFun(int32_t id) { return Format("Hero:Id{0}:Promote", id); }
  static std::string HeroEquipFun(int32_t id) { return Format("Hero:Id{0}:Equip", id); }
  static std::string HeroTalentFun(int32_t id) { return Format("Hero:Id{0}:Talent", id); }
  static std::string HeroSummonFun(int32_t id) { return Format("Hero:Id{0}:Summon", id); }
  static std::string EquipForgingAll() { return "EquipForging"; }
  static std::string EquipForgingFun(std::string_view posEle) { return Format("EquipForging:Pos{0}", posEle); }
  static std::string EquipForgingFunId(std::string_view posEle, int32_t id) {
    return Format("EquipForging:Pos{0}:Id{1}", posEle, id);
  }
  // A tree of its own: its counts don't reach EquipForgingAll().
  static std::string EquipForgingLightAll() { return "EqLight"; }
  static std::string EquipForgingLightFun(std::string_view posEle) { return Format("EqLight:Pos{0}", posEle); }
  static std::string EquipForgingLightFunId(std::string_view posEle, int32_t id) {
    return Format("EqLight:Pos{0}:Id{1}", posEle, id);
  }
  // Segments are compared whole, so "EquipForgingLogic" isn't below "EquipForging" in spite of the
  // common beginning.
  static std::string EquipCanForgingLogicId(int32_t id) { return Format("EquipForgingLogic:{0}", id); }
  static std::string EquipBreakAll() { return "EqBreak"; }
  static std::string EquipBreakFun(std::string_view posEle) { return Format("EqBreak:Pos{0}", posEle); }
  static std::string EquipBlueFragAll() { return "EqBlueFrag"; }
  static std::string EquipBlueFragFun(int32_t posEle) { return Format("EqBlueFrag:Pos{0}", posEle); }
  static std::string EquipBlueFragFunId(int32_t posEle, int32_t id) { return Format("EqBlueFrag:Pos{0}:Id{1}", posEle, id); }
  static std::string SmithMatSynthAll() { return "SmithMatSynth"; }
  static std::string SmithMatSynthFun(int32_t group) { return Format("SmithMatSynth:Gid{0}", group); }
  static std::string SmithMatSynthFunQuality(int32_t group, int32_t quality) {
    return Format("SmithMatSynth:Gid{0}:Qu{1}", group, quality);
  }
  // Group 1, quality 2 and id 3 give "SmithMatSynth:Gid1:Qu2:Id3", whose count goes up through Qu2
  // and Gid1 to SmithMatSynthAll().
  static std::string SmithMatSynthFunQualityId(int32_t group, int32_t quality, int32_t id) {
    return Format("SmithMatSynth:Gid{0}:Qu{1}:Id{2}", group, quality, id);
  }
  // The first segment differs from that of SmithMatSynthFunQuality, so equal groups and qualities
  // don't mix.
  static std::string SmithMatBreakFunQuality(int32_t group, int32_t quality) {
    return Format("SmithMatBreak:Gid{0}:Qu{1}", group, quality);
  }
  static std::string SmithMatBreakFunQualityId(int32_t group, int32_t quality, int32_t id) {
    return Format("SmithMatBreak:Gid{0}:Qu{1}:Id{2}", group, quality, id);
  }
  static std::string SmithBubbleEquipStateCount() { return "SmithBubbleEquip"; }
  static std::string SmithBubbleEquipStateCountId(int32_t id) { return Format("SmithBubbleEquip:Id{0}", id); }
  static std::string HomeEditor() { return "HomeEditor"; }
  static std::string Task() { return "Task"; }
  static std::string TaskPage(int32_t page) { return Format("Task:Page{0}", page); }
  static std::string Prestige() { return "Prestige"; }
};

}  // namespace SlgGame
