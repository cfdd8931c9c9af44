/*
 * Derives an object's side, and from it a head colour, from how the tables deploy it.
 * GetRelationType reads the deployment type from the component, and HeadColor maps the relation to
 * a text and a colour. Values that have no mapping are logged and get a fallback.
 */
#include "worldmap/objects/kinds/client/InsObjExtension.h"

#include "engine/core/D.h"
#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

std::string NameOf(eInstanceDeployType type) {
  // The position in the array is the enum's value, so the two must keep the same order: 3 gives
  // "OurTroop".
  static constexpr std::array kNames{"Invalid",  "Monster",   "NPC",         "OurTroop",        "EnemyTroop",
                                     "NPCTroop", "OurCastle", "EnemyCastle", "AssistanceTroop", "RallyTroop"};
  // The cast to size_t turns a negative value into a huge one, so a single comparison covers both
  // ends: -1 comes out as "-1" and 12 as "12".
  return size_t(type) < kNames.size() ? kNames[size_t(type)] : std::to_string(int32_t(type));
}

namespace {

// Text and colour are returned together so that the two getters below can't drift apart. An
// unknown relation gives an empty text and a fully transparent colour.
std::pair<const char*, host::Color> HeadColor(eRelationType relation) {
  switch (relation) {
    case eRelationType::My: return {GameConst::UI3DHEAD_GREEN, GameConst::UI3DHEAD_COLOR_GREEN};
    case eRelationType::Ally: return {GameConst::UI3DHEAD_BLUE, GameConst::UI3DHEAD_COLOR_BLUE};
    case eRelationType::Other: return {GameConst::UI3DHEAD_WHITE, GameConst::UI3DHEAD_COLOR_WHITE};
    case eRelationType::Enemy: return {GameConst::UI3DHEAD_RED, GameConst::UI3DHEAD_COLOR_RED};
    default: return VlkGame::D::Error("未处理的关系类型：{0}", int32_t(relation)), std::pair{"", host::Color(0, 0, 0, 0)};
  }
}

}  // namespace

eRelationType InsObjExtension::GetRelationType(const ObjectDataBase* obj) {
  using enum eInstanceDeployType;
  const auto* deployed = obj ? obj->GetComponent<InsObjComponent>() : nullptr;
  // A null object, or one without the component, counts as Invalid and so ends in the default
  // branch.
  switch (const eInstanceDeployType type = deployed ? deployed->DeployType : Invalid) {
    case OurTroop: return eRelationType::My;
    case EnemyTroop: return eRelationType::Enemy;
    case NPCTroop:
    case AssistanceTroop: return eRelationType::Other;
    // The comma logs first and then yields Enemy. Castles, monsters and the other types not listed
    // above land here too and get the enemy's red.
    default: return VlkGame::D::Error("未处理的 eInstanceDeployType:{0}", NameOf(type)), eRelationType::Enemy;
  }
}

std::string InsObjExtension::GetUIHeadColorStr(const ObjectDataBase* obj) { return HeadColor(GetRelationType(obj)).first; }
host::Color InsObjExtension::GetUIHeadColor(const ObjectDataBase* obj) { return HeadColor(GetRelationType(obj)).second; }

}  // namespace SlgGame
