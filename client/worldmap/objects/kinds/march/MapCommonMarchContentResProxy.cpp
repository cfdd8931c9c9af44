/*
 * Loads, seats and drops what an escort shows beside its army: a box, smoke that depends on how
 * often it was plundered, and a crane that takes the box on arrival. ShowCommonMarchModel is the
 * way in for refreshes; it ignores other marches and shows or hides the parts by view level. A
 * handle of 0 means that nothing is loaded. Loads may finish late, so their callbacks first check
 * that the proxy still serves the same march. The smoke count is shared by all proxies, so each
 * load has to be matched by one DropSmoke.
 */
#include "worldmap/objects/kinds/march/MapCommonMarchContentResProxy.h"

#include "config/tables/TableEscort_Rare.h"
#include "host/animation/Animation.h"
#include "host/base/Log.h"
#include "render/quality/QualityMod.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/march/MapMarchline.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

namespace {
using Proxy = MapCommonMarchContentResProxy;
constexpr int32_t EffectLayer = 23;
}  // namespace

std::string Proxy::EscortPlunderedCnt1_Use = EscortPlunderedCnt1, Proxy::EscortPlunderedCnt2_Use = EscortPlunderedCnt2;
int32_t Proxy::HightEffectShowCount = 0;

Proxy::MapCommonMarchContentResProxy(MapCommonMarchContent* content) : ArmyOwningResProxy(content), fightLogic(content) {}

void Proxy::OnRelease() {
  fightLogic.OnRelease();
  DropSmoke(EscortPlunderedCnt1Handle, smoke1_);
  DropSmoke(EscortPlunderedCnt2Handle, smoke2_);
  VF::AttachTo(EscortResourceHandle, _mainGo);  // or it would go with the crane
  // A crane handle left over would make PlayScortArriveAnimation return at once for the next
  // march.
  EscortResourceHandle = EscortTaDiao = 0;
  ArmyOwningResProxy::OnRelease();
}

void Proxy::LoadLineEnd(int32_t handle) {
  ArmyOwningResProxy::LoadLineEnd(handle);
  auto* line = Obj() ? MapObjMgrMod::Inst().GetMapObj<MapMarchline>(Obj()->MarchLineObjId()) : nullptr;
  if (line) line->HideBehindItsMarch();
}

void Proxy::ShowCommonMarchModel() {
  if (!Obj() || Obj()->HMarchType() != Message::HMarchType::HM_ESCORT) return;
  if (MarchSteps::ViewLevel(-1) > 2) PartModelHide();
  else PartModelShow();
}

void Proxy::PartModelHide() {
  for (int32_t handle : {EscortResourceHandle, EscortPlunderedCnt1Handle, EscortPlunderedCnt2Handle}) VF::SetVisible(handle, false);
}

// Needs a march: Obj() is tested in ShowCommonMarchModel before the call, not here.
void Proxy::PartModelShow() {
  ShowBox();
  ShowSmoke(Obj()->EscortData()->PlunderedCnt);
}

void Proxy::ShowBox() {
  auto* rarity = TableMain::TableEscort_Rare::Get(Obj()->EscortData()->Rare);
  // With a box already there, an unknown rarity changes nothing and the same model is merely shown
  // again. Another model has the old box hidden by its name before that name is overwritten.
  if (EscortResourceHandle) {
    if (!rarity) return;
    if (rarity->BoxModel == EscortResourceName) return VF::SetVisible(EscortResourceHandle, true);
    HideEffect(EscortResourceName);
  }
  // The name is kept as a member because hiding the effect later needs it. If the rarity is not
  // found, the last name is used at scale 1.
  if (rarity) EscortResourceName = std::string_view(rarity->BoxModel);
  if (EscortResourceName.empty()) return;
  auto loaded = [this, marchId = Obj()->id](int handle) {
    if (!Serves(marchId)) return;
    EscortResourceHandle = handle;
    SetEscortResourceInfo();
  };
  // The handle is stored at once, so a refresh before the load ends finds it and does not load a
  // second box.
  EscortResourceHandle = LoadEffect(EscortResourceName, _mainGo, 1, rarity ? rarity->BoxModelScale : 1, {this, loaded});
}

void Proxy::SetEscortResourceInfo() {
  VF::SetLocalPosition(EscortResourceHandle, {0, 0.3f, 0}, false, 0);
  VF::SetLayer(EscortResourceHandle, 14);
  const auto& route = Obj()->RoutePosList();
  // Turns the march along its present leg, from point next - 1 to next. With 3 points, 1 and 2
  // give a leg; 0 has no point before it and 3 is past the end. A negative index becomes huge as
  // size_t and fails the same test.
  if (size_t next = size_t(Obj()->CurRouteIndex()); next >= 1 && next < route.size() && VF::TryGetGameObject(EscortResourceHandle))
    _mainGo->transform()->Rotation(host::LookRotation(route[next].pos - route[next - 1].pos));
}

bool Proxy::MayBillow() const {
  // A count of 5 still passes and 6 does not. Thin smokes and those of the player's own escorts
  // are counted as well.
  return (Obj() && Obj()->IsMy()) || (QualityMod::Inst().Level() != QualityLevel::Low && HightEffectShowCount < 6);
}

void Proxy::ShowSmoke(int32_t plunders) {
  if (plunders == 1 && !EscortPlunderedCnt1Handle) {
    // The proxy keeps its own copy of the name, as another escort may overwrite the static one
    // before this smoke is dropped.
    EscortPlunderedCnt1_Use = smoke1_ = GetEscortPlundered1Effect();
    ++HightEffectShowCount;
    EscortPlunderedCnt1Handle = LoadEffect(smoke1_, _mainGo, 1);
  } else if (plunders == 2 && !EscortPlunderedCnt2Handle) {
    ++HightEffectShowCount;
    EscortPlunderedCnt2_Use = smoke2_ = GetEscortPlundered2Effect();
    EscortPlunderedCnt2Handle = LoadEffect(smoke2_, _mainGo, 1);
  }
  // At most one smoke stays. Going from 1 plunder to 2 loads the second and then drops the first,
  // so the shared count ends where it was; any other number drops both.
  if (plunders == 1) VF::SetVisible(EscortPlunderedCnt1Handle, true);
  else DropSmoke(EscortPlunderedCnt1Handle, smoke1_);
  if (plunders == 2) VF::SetVisible(EscortPlunderedCnt2Handle, true);
  else DropSmoke(EscortPlunderedCnt2Handle, smoke2_);
}

void Proxy::DropSmoke(int32_t& handle, const std::string& name) {
  // A zero handle was never counted, so the shared count falls once for each load, however often
  // this is called.
  if (!std::exchange(handle, 0)) return;
  --HightEffectShowCount;
  HideEffect(name);
}

void Proxy::PlayScortArriveAnimation() {
  // A handle that is set means the crane is there or on its way, so a second call does not bring
  // another.
  if (EscortTaDiao || !Obj()) return;
  auto loaded = [this, marchId = Obj()->id](int handle) {
    if (Serves(marchId)) OnCraneLoaded(handle);
    else host::Console::Write(host::LogType::Error, "Handler Error");
  };
  EscortTaDiao = LoadEffect("YS_Tadiao_01.prefab", _mainGo, 1, 1, {this, loaded});
}

void Proxy::OnCraneLoaded(int32_t handle) {
  EscortTaDiao = handle;
  host::GameObject* crane = VF::TryGetGameObject(handle);
  if (!crane) return;
  crane->transform()->Position(_mainGo->transform()->Position() + host::Vec3(1.42f, 0, 1.42f));
  crane->transform()->Rotation(AboutUp(-135));
  if (auto* animation = crane->GetComponent<host::Animation>()) animation->Play("chufagongzuo");
  _owner->Steps.After(5, {this, &Proxy::PlayScortArriveAnimation2});
}

void Proxy::PlayScortArriveAnimation2() {
  // Both are looked up afresh, since either may have gone during the wait. Without box, crane or
  // hook the box stays where it is.
  host::GameObject *box = VF::TryGetGameObject(EscortResourceHandle), *crane = VF::TryGetGameObject(EscortTaDiao);
  auto* hook =
      box && crane ? crane->transform()->Find("root/Bone001/Bone003/Bone004/Bone009/Bone006/Bone007/Bone008/P_guazai") : nullptr;
  if (!hook) return;
  VF::AttachTo(EscortResourceHandle, hook->gameObject());
  // Position and scale are set after the attachment because they are now relative to the hook.
  VF::SetLocalPosition(EscortResourceHandle, {-0.3f, 0, 0}, false, 0);
  VF::SetScale(EscortResourceHandle, 1);
  _owner->Steps.After(1, [this] { VF::SetLayer(EscortTaDiao, EffectLayer); });
  _owner->Steps.After(3, [this] { VF::SetLayer(EscortResourceHandle, EffectLayer); });
}

}  // namespace SlgGame
