/*
 * Draws the widgets over the objects of the map, and keeps at most one of each head type for an
 * object. Show first asks Applies whether the type is wanted, then lets LookOf choose prefab,
 * class and height, and has GameSceneUIMod create or refresh the widget. A refresh reaches
 * OwnHead, which finds the object behind its Parameter and passes it to the Draw of the class.
 * Several of these read the head type, so Show sets it before it refreshes. Hide and Free give
 * widgets back to GameSceneUIMod.
 */
#include "sample/hotfix/heads/OwnHeads.h"

#include "battle/frames/ArmyGroup.h"
#include "config/tables/TableLodUIControl.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/map/Names.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleStateComponent.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/bubbles/GameAnimHead.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame::Hotfix {
namespace {

using enum EHeadUIType;

// An object without a relation component counts as one with no relation and gets the default
// yellow.
host::Color ColorOf(const ObjectDataBase& object) {
  const auto* relation = object.GetComponent<MapObjRelationComponent>();
  switch (relation ? relation->RelationType : eRelationType::None) {
    case eRelationType::My: return {0.35f, 0.8f, 0.38f, 1};
    case eRelationType::Ally: return {0.3f, 0.62f, 1, 1};
    case eRelationType::Enemy: return {0.94f, 0.3f, 0.24f, 1};
    default: return {0.9f, 0.66f, 0.22f, 1};
  }
}

// The common base of all four widgets. Show casts every head to it, so each class that LookOf can
// return must derive from it.
class OwnHead : public MapHeadWidget {
 public:
  EHeadUIType type = Null;

  void OnInit() override {
    MapHeadWidget::OnInit();
    AutoClose = false;
    UseScaleRange();
    Bind(title_, "Title");
  }
  void OnRefresh(uint64_t dirty) override {
    MapHeadWidget::OnRefresh(dirty);
    // When the Parameter leads to no object, the widget keeps what it showed before.
    if (ObjectDataBase* object = ObjectOf(Parameter)) Draw(*object);
  }

 protected:
  virtual void Draw(ObjectDataBase& object) = 0;
  Label title_;
};

// The card of a selected object. It looks at the position every frame, but draws its name only on
// a refresh.
class Card : public OwnHead {
 public:
  void OnInit() override {
    OwnHead::OnInit();
    Bind(root_, "Root");
    Bind(note_, "Note");
    Bind(face_, "Face");
    face_->PrefabName("HeadFace.prefab");
  }
  void OnViewLodChanged(int) override { OnRefresh(kAllDirty); }
  bool NeedUpdate() const override { return true; }
  void OnUpdate() override {
    OwnHead::OnUpdate();
    if (const ObjectDataBase* object = ObjectOf(Parameter)) ShowPlace(*object);  // it may march
  }

 private:
  void ShowPlace(const ObjectDataBase& object) {
    const glm::ivec2 place(host::RoundToInt(object.Position().x), host::RoundToInt(object.Position().z));
    // Sets the text only when a rounded coordinate changes: a step from 10.2 to 10.4 leaves it,
    // one to 10.6 writes 11.
    if (std::exchange(place_, place) != place) note_->Text(host::Format("X {0}   Y {1}", place.x, place.y));
  }
  void Draw(ObjectDataBase& object) override {
    std::string name = Names::OnPlate(object);
    if (name.empty()) name = Names::InNews(&object);
    // An empty name is fine here, since its first character reads as zero. Only plain Latin
    // letters are raised.
    if (name[0] >= 'a' && name[0] <= 'z') name[0] = char(name[0] - 'a' + 'A');  // elsewhere it stands within a sentence
    title_->Text(name);
    ShowPlace(object);
    // From afar it would cover a city's own plate.
    root_->SetVisible(object.ObjType() != eMapObjType::City || !MapModMain::Inst().IsSeenFromAfar());
  }
  Node root_;
  Label note_;
  glm::ivec2 place_{0};
  Ptr<GameAnimHead> face_;
};

// From afar some have neither a model nor an icon.
bool Stands(const ObjectDataBase& object) {
  const auto* info = object.GetComponent<MapObjModelInfoComponent>();
  const auto* row = info ? info->LodUIControl : nullptr;
  // An object with no row counts as standing. One shown up to level 3 fails at level 4, unless its
  // row names an icon.
  return !row || row->showViewlod >= MapModMain::Inst().ViewLod || !row->IconRes.empty();
}

// A name plate with a health bar, each hidden when it has nothing to show. The level of view
// matters because Stands depends on it.
class Tag : public OwnHead {
 public:
  void OnInit() override {
    OwnHead::OnInit();
    Bind(plate_, "Plate");
    Bind(bar_, "Bar");
    Bind(fill_, "Fill");
  }
  void OnViewLodChanged(int) override { OnRefresh(kAllDirty); }

 private:
  void Draw(ObjectDataBase& object) override {
    // A castle's plate has its name already.
    const std::string name = object.ObjType() == eMapObjType::Castle || !Stands(object) ? "" : Names::OnPlate(object);
    title_->Text(name);
    plate_->SetVisible(!name.empty());
    const auto* battle = object.GetComponent<MapObjBattleStateComponent>();
    // Only the HeadHp type has a bar, and a total above zero also keeps the division below valid.
    // With 250 of 1000 left the bar stands at 0.25.
    bool fights = type == HeadHp && battle && battle->TotalHP() > 0;
    bar_->SetVisible(fights);
    if (fights) {
      bar_->Value(float(battle->HP()) / float(battle->TotalHP()));
      fill_->Color(ColorOf(object));
    }
  }
  Bar bar_;
  Image plate_, fill_;
};

// LookOf puts these pins at height 0 and Draw gives them a smaller offset on the canvas, so a type
// added here changes in both places.
bool PointsToGround(EHeadUIType type) { return type == LODArmy || type == LODCastle || type == MapAssistMark; }

class Pin : public OwnHead {
 public:
  void OnInit() override {
    OwnHead::OnInit();
    Bind(drop_, "Root");
  }

 private:
  void Draw(ObjectDataBase& object) override {
    title_->Text(type == LODArmy ? "⚔" : type == MapAssistMark ? "★" : type == LODCastle ? "♜" : type == MarchProgress ? "⚒" : "!");
    drop_->Color(ColorOf(object));
    // Above the name or the castle's own sign, also from afar.
    drop_->Widget()->AnchoredPosition({0, type == LODCastle ? 46 : PointsToGround(type) ? 22 : 70});
  }
  Image drop_;
};

// Who fights whom, and how they stand. A tap watches the battle.
class BattleHead : public OwnHead {
 public:
  void OnInit() override {
    OwnHead::OnInit();
    Bind(attackers_, "Attackers");
    Bind(defenders_, "Defenders");
    Bind(watch_, "Watch");
    watch_->AddClickCallBack({this, &BattleHead::Watch});
  }

 private:
  void Draw(ObjectDataBase& anchor) override {
    // The anchor is no real object of the map but a carrier with the battle in its Parameter. The
    // cast relies on LookOf, which picks this class only for the two battle types.
    const ArmyGroup& battle = *std::any_cast<ArmyGroup*>(static_cast<EmptyClientObject&>(anchor).Parameter);
    // A tap comes later than the drawing, so the id is kept and not the battle itself.
    battleId_ = battle.BattleId;
    names_.assign(battle.AtkName).append("  ⚔  ").append(battle.DefName);
    title_->Text(names_);
    attackers_->Value(BattleWatch::Inst().Share(battle, true));
    defenders_->Value(BattleWatch::Inst().Share(battle, false));
  }
  void Watch(GameObject*) { BattleWatch::Inst().Watch(battleId_); }

  std::string names_;
  int64_t battleId_ = 0;
  Bar attackers_, defenders_;
  Button watch_;
};

struct Look {
  const char* resName;
  const GameSceneUIMod::WidgetClass& of;
  float height;
};

// The first match wins, and whatever matches nothing becomes a pin. Two tests cover ranges, so
// they depend on the order of EHeadUIType: a value put between WormVortexName and MarchEscortName
// becomes a tag. For example, HeadHp gives a tag at 1.6, SelectCommonMarch a card at 3.6 and
// LODArmy a pin at 0.
Look LookOf(EHeadUIType type, const ObjectDataBase* object) {
  if (type == MapBattleInfo || type == MapBattleInfoSequence)
    return {"UI-HeadBattle.prefab", GameSceneUIMod::ClassOf<BattleHead>(), 2};
  bool named = type == HeadHp || type == CityFlagName || type == TowerMonsterName || type == LeagueDuelName ||
               type == LeagueDuelDropName || type == MapSimpleObjName || (type >= WormVortexName && type <= MarchEscortName) ||
               (type == CastleOfficer && object->ObjType() == eMapObjType::Bounty);
  if (named) return {"UI-HeadTag.prefab", GameSceneUIMod::ClassOf<Tag>(), 1.6f};
  if (type == Ctrl || (type >= SelectCommonMarch && type <= LeagueDuelDropSelect))
    return {"UI-HeadCard.prefab", GameSceneUIMod::ClassOf<Card>(), 3.6f};
  return {"UI-HeadPin.prefab", GameSceneUIMod::ClassOf<Pin>(), PointsToGround(type) ? 0 : 3.0f};
}

// The map asks for these over every castle, and a march that is selected has its card.
bool Applies(EHeadUIType type, const ObjectDataBase* object) {
  const auto* castle = dynamic_cast<const MapCastle*>(object);
  if (castle && type == CastleOfficer) return castle->GetPlayerInfo()->KingdomTitleId() > 0;
  if (castle && type == BountyBubble) return castle->BountyAllianceHelpId > 0 || castle->BountyIsMy();
  return type != Null && type != MarchSelected;
}

}  // namespace

void OwnHeads::Show(EHeadUIType type, host::GameObject* follow, ObjectDataBase* object) {
  // Hiding here also removes a head that has stopped applying, such as the officer's sign of a
  // castle that lost its title.
  if (!follow || !Applies(type, object)) return Hide(type);
  auto& head = heads_[type];
  Look look = LookOf(type, object);
  // The lookup above leaves an empty slot for a new type, which is filled here. Later calls keep
  // the widget and only refresh it.
  if (!head) head = GameSceneUIMod::Inst().Add3DUIForHotfix(look.resName, eUI3DType::Dynamic, object, look.of.create, look.of.pool);
  static_cast<OwnHead&>(*head).type = type;
  GameSceneUIMod::CreateOrRefresh(look.of, head, look.resName, follow->transform(), object, false, eUI3DType::Dynamic,
                                  GameSceneUIBase::kAllDirty, -1, {0, look.height, 0});
}

void OwnHeads::Hide(EHeadUIType type) {
  // Takes the entry out of the map before the widget is freed; a type that isn't shown does
  // nothing.
  if (auto found = heads_.extract(type)) GameSceneUIMod::Free(found.mapped());
}

void OwnHeads::Refresh(uint64_t dirty) {
  // Each head is given its own Parameter again, so only the parts named by dirty are new.
  for (const auto& [type, head] : heads_) head->ManualRefresh(head->Parameter, dirty);
}

void OwnHeads::Free() {
  // The map is emptied first and the loop runs over its old content, so this object can show heads
  // again afterwards.
  for (auto& [type, head] : std::exchange(heads_, {})) GameSceneUIMod::Free(head);
}

}  // namespace SlgGame::Hotfix
