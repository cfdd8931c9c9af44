/*
 * Carries a skeleton that may arrive later than the calls that use it. LoadRes asks the cache for
 * it; OnSpineLoaded hangs it below this object, notes how it came, applies what was asked for
 * meanwhile and then runs the load callbacks. GiveBack returns it to the cache with those notes
 * restored. m_SpineObj tells whether there is a skeleton, and m_Current is the entry that the
 * questions about time and end go by. Update serves only the timed return to the manager.
 */
#include "puzzle/spine/SpineInstance.h"

#include "host/base/Clock.h"
#include "host/objects/Copies.h"
#include "puzzle/spine/SpineManager.h"
#include "puzzle/spine/SpineResMgr.h"
#include "ui/framework/GameObjectUtil.h"

using Chess::Utility::SpineResMgr;
using host::GameObject;
using VlkGame::UIUtil::GameObjectUtil;

namespace Chess::Common {
namespace {

void StopAll(host::SkeletonPlayer& player) {
  player.ClearTracks();
  player.SetToSetupPose();
}

}  // namespace

REGISTER(SpineInstance);

void SpineInstance::LoadRes(const std::string& key, int32_t layer, int32_t sortingLayerId) {
  if (key.empty()) return;
  // Must come before the new key and sorting layer are stored: the old skeleton is cached under
  // the old key, and its layer is reset only if the old id wasn't 0.
  GiveBack(true);
  if (m_Failed) {
    m_Failed = false;
    if (SpineManager::IsAlive()) SpineManager::GetInstance()->ChangeCounterToReal(this);
  }
  m_SpineKey = key;
  m_Layer = layer;
  m_Sorting_Layer_Id = sortingLayerId;
  SpineResMgr* cache = gameObject() ? SpineResMgr::GetInstance() : nullptr;
  if (!cache) return;
  Name(key);
  Enabled(m_AutoRemove);
  // Not bound to this component: what arrives after its end must still go back.
  cache->LoadRes(key, [self = Ref(this), cache](const std::string& key, GameObject* gObj) {
    // Loads can overlap. After LoadRes("a") and then LoadRes("b"), the arriving "a" no longer
    // matches the key and goes to the cache; after "a" twice, the first arrival is kept and the
    // second is cached.
    if (self && key == self->m_SpineKey && !self->m_SpineObj) return self->OnSpineLoaded(gObj);
    cache->AddCache(key, gObj);
    return false;
  });
}

bool SpineInstance::OnSpineLoaded(GameObject* gObj) {
  if (!gObj) {
    m_Failed = true;
    if (SpineManager::IsAlive()) SpineManager::GetInstance()->ChangeCounterToFake(this);
    return false;
  }
  m_SpineObj = gObj;
  host::Transform* place = gObj->transform();
  place->Parent(transform(), false);
  place->LocalPosition(host::Vec3(0));
  place->LocalScale(host::Vec3(1));
  place->LocalEulerAngles(host::Vec3(0));
  GameObjectUtil::SetLayer(gObj, m_Layer);

  m_MainSpineAnima = gObj->GetComponent<host::SkeletonRenderer>();
  m_renderer = gObj->GetComponent<host::Renderer>();
  // Noted before the calls below change it, since CleanForNextUser restores from here.
  own_ = {};
  if (auto* flat = gObj->GetComponent<host::SkeletonGraphic>()) own_.skin = flat->InitialSkin;
  if (m_MainSpineAnima) {
    own_.skin = AnimaState()->Skin();
    own_.animation = m_MainSpineAnima->AnimationName();
    own_.loop = m_MainSpineAnima->Loop;
  }
  if (m_renderer) {
    own_.sortingLayer = m_renderer->SortingLayer();
    own_.sortingOrder = m_renderer->SortingOrder();
    if (m_renderer->GetPropertyBlock()) m_originalProp = *m_renderer->GetPropertyBlock();
  }
  if (m_Sorting_Layer_Id != 0) GameObjectUtil::SetSortingLayer(gObj, m_Sorting_Layer_Id, -1);
  if (auto held = std::exchange(m_CatchAniData, std::nullopt)) PlayAnim(held->m_Name, held->m_Loop);
  if (!skinNameOverLoading.empty()) SetSkin(std::string(skinNameOverLoading), !m_MainSpineAnima);
  // SetSkin has just stored the name again, so the clearing has to follow it, or the next skeleton
  // would get this skin too.
  skinNameOverLoading.clear();
  if (sortOrderOverLoading != -1) SetOrder(std::exchange(sortOrderOverLoading, -1));
  if (m_Playing) Play(true);
  return LoadsuccessCallBack();
}

bool SpineInstance::AddLoadedCallBack(SpineLoadedComplete callBack) {
  if (!callBack) return false;
  OnSpineLoadedComplete += std::move(callBack);
  return LoadsuccessCallBack();
}

// The list is swapped for an empty one before the call, so a callback runs once, and one that adds
// another doesn't disturb the list being run. The result is true even while nothing has loaded.
bool SpineInstance::LoadsuccessCallBack() {
  if (m_SpineObj) std::exchange(OnSpineLoadedComplete, nullptr)(this);
  return true;
}

void SpineInstance::Clear(bool recycleObj) {
  m_AutoRemove = false;
  m_RemoveTime = 0;
  if (!SpineResMgr::s_playing) return;
  OnSpineLoadedComplete = nullptr;
  // Has to precede the reset of m_Failed, which decides the counter list that this instance is
  // removed from.
  if (SpineManager::IsAlive()) SpineManager::GetInstance()->RemoveFromSpineCounter(this);
  GiveBack(recycleObj);
  m_Failed = m_Playing = m_UseLogicDuration = m_IsLoop = false;
  m_Layer = 0;
  m_Duration = 0;
  sortOrderOverLoading = -1;
  // An empty key also matches no load that is still on its way, so that skeleton will go to the
  // cache.
  m_SpineKey.clear();
  skinNameOverLoading.clear();
  m_CatchAniData.reset();
}

void SpineInstance::GiveBack(bool recycleObj) {
  // Assigned also holds for a skeleton that was destroyed from outside; the pool is then told to
  // forget it instead of getting it back.
  if (!m_SpineObj.Assigned()) return;
  Stop();
  if (m_renderer) m_renderer->SetPropertyBlock(m_originalProp.IsEmpty() ? nullptr : &m_originalProp);
  if (recycleObj && SpineResMgr::IsAlive()) {
    CleanForNextUser();
    if (m_SpineObj) SpineResMgr::GetInstance()->AddCache(m_SpineKey, m_SpineObj);
    else SpineResMgr::GetInstance()->pool->ForgetDestroyed(m_SpineKey);  // it went with its screen
  }
  m_Current = nullptr;
  m_SpineObj = nullptr;
  m_MainSpineAnima = nullptr;
  graphic_ = nullptr;
  m_renderer = nullptr;
  sharedMaterial = nullptr;
  clipped_.clear();
  m_prop.Clear();
  m_originalProp.Clear();
}

// Runs while the skeleton and the old sorting layer id are still held. Skin, animation, loop and
// sorting go back to what own_ noted, time scale and colour to plain 1. The canvas part applies
// only once graphic_ has been looked up or set.
void SpineInstance::CleanForNextUser() {
  ResetClipRect();
  if (m_MainSpineAnima) {
    m_MainSpineAnima->Loop = own_.loop;
    m_MainSpineAnima->AnimationName(own_.animation);
    TimeScale(1);
    SetColor(1, 1, 1, 1);
    AnimaState()->Skin(own_.skin);
  }
  if (m_renderer) {
    if (m_Sorting_Layer_Id != 0) GameObjectUtil::SetSortingLayer(m_SpineObj, own_.sortingLayer, -1);
    m_renderer->SortingOrder(own_.sortingOrder);
  }
  if (graphic_) {
    graphic_->InitialSkin = own_.skin;
    graphic_->Initialize();
    graphic_->Freeze(false);
    graphic_->Color({});
  }
}

// The copy loads a skeleton of its own, which looks and moves as this one does.
void SpineInstance::OnCopied(const host::Copies& copies) {
  if (!m_SpineObj) return;
  host::DestroyNow(copies.Of(m_SpineObj.get()));
  SpineInstance& copy = *copies.Of(this);
  copy.LoadRes(m_SpineKey, m_Layer, m_Sorting_Layer_Id);
  copy.SetSkin(std::string(GetCurrentSkinName()), !m_MainSpineAnima);
  if (m_renderer) copy.SetOrder(m_renderer->SortingOrder());
  const Entry now = UIGraphic() ? graphic_->Player().Current(0) : m_MainSpineAnima ? AnimaState()->Current(0) : nullptr;
  if (!now) return;
  // Name and loop are taken by value, because this skeleton's entry may be gone when the copy's
  // load is done.
  copy.AddLoadedCallBack([name = now->Animation().name, loop = now->Loop()](SpineInstance* loaded) {
    if (loaded->UIGraphic()) loaded->PlayUIAnimation(name, loop);
    else loaded->Play(name, loop);
  });
}

void SpineInstance::SetAutoRemove(float durtion, bool unFollow) {
  m_AutoRemove = true;
  m_RemoveTime = host::Clock::Time() + durtion;
  Enabled(true);
  if (unFollow) SetParent(nullptr);
}

void SpineInstance::Update() {
  // With 2 seconds set at time 10, nothing happens up to and including 12; the first update after
  // that hands the instance back.
  if (!m_AutoRemove || host::Clock::Time() <= m_RemoveTime) return;
  m_AutoRemove = false;
  if (SpineManager* manager = SpineManager::GetInstance()) manager->AddCache(this);
}

std::span<const SpineInstance::Animation> SpineInstance::SpineAnimations() const {
  return AnimaData() ? AnimaData()->animations : std::span<const Animation>();
}

// A negative index turns into a huge size_t and fails the same test as one past the end: of 3
// animations, -1 and 3 both give none.
const SpineInstance::Animation* SpineInstance::AnimationAt(int32_t index) const {
  return size_t(index) < SpineAnimations().size() ? &SpineAnimations()[size_t(index)] : nullptr;
}

const SpineInstance::Animation* SpineInstance::GetAnimationByName(std::string_view p_name) const {
  return AnimaData() ? AnimaData()->FindAnimation(p_name) : nullptr;
}

void SpineInstance::Play(std::string_view p_name, bool p_isloop, Completed callBack) {
  if (const Animation* animation = GetAnimationByName(p_name)) Play(0, animation, p_isloop, std::move(callBack));
}

void SpineInstance::Play(int32_t track, const Animation* animation, bool p_isloop, Completed callBack) {
  m_StartTime = host::Clock::Coarse(host::Clock::Time());
  // Set before the check for data, so that OnSpineLoaded can make up for a play asked for during
  // the load; the callback isn't kept. Stop below resets it, and from then on m_Current tells what
  // plays.
  m_Playing = true;
  if (!AnimaData()) return;
  // Clears every track, so a play on track 1 also ends what runs on track 0. DelyPlay queues
  // without doing so.
  Stop();
  m_Current = AnimaState()->SetAnimation(track, animation, p_isloop);
  if (m_Current) m_Current->Complete += std::move(callBack);
}

void SpineInstance::PlayAnim(const std::string& ani_name, bool loop) {
  if (!m_SpineObj) m_CatchAniData = {ani_name, loop};
  if (!m_MainSpineAnima) return;
  m_MainSpineAnima->Loop = loop;
  m_MainSpineAnima->AnimationName(ani_name);
}

// m_Current becomes the queued entry, so IsEnd and StartTime go by that one even while an earlier
// animation still runs.
void SpineInstance::DelyPlay(int32_t track, const Animation* animation, float p_delay, bool p_isloop) {
  if (AnimaState() && animation) m_Current = AnimaState()->AddAnimation(track, animation, p_isloop, p_delay);
}

void SpineInstance::Stop() {
  m_Playing = false;
  if (!m_SpineObj) return;
  ClearAnimationSetupPose();
  m_Current = nullptr;
}

void SpineInstance::ClearAnimationSetupPose() {
  if (AnimaState()) StopAll(*AnimaState());
}

host::SkeletonGraphic* SpineInstance::UIGraphic() {
  if (!graphic_ && m_SpineObj) graphic_ = m_SpineObj->GetComponent<host::SkeletonGraphic>();
  return graphic_;
}

SpineInstance::Entry SpineInstance::PlayUIAnimation(std::string_view p_anima, bool p_isloop, Completed callBack, bool clearTracks) {
  Entry entry;
  if (m_SpineObj) {
    if (!graphic_) return nullptr;
    // Comes before m_Playing is set because it resets that flag. It clears the tracks only if
    // there is a current entry; clearTracks does so in any case and also sets the mix to 0, so
    // that the new animation doesn't blend in.
    StopUIAnimation();
    m_StartTime = host::Clock::Coarse(host::Clock::Time());
    m_Playing = true;
    if (clearTracks) graphic_->Player().ClearTracks();
    if (graphic_->Data()) entry = graphic_->Player().SetAnimation(0, graphic_->Data()->FindAnimation(p_anima), p_isloop);
  }
  if (!entry) {
    if (callBack) callBack(nullptr);
    return nullptr;
  }
  entry->Complete += std::move(callBack);
  if (clearTracks) entry->MixDuration = 0;
  m_Current = entry;
  return entry;
}

void SpineInstance::StopUIAnimation() {
  m_Playing = false;
  if (!m_SpineObj || !m_Current) return;
  m_Current = nullptr;
  if (graphic_) StopAll(graphic_->Player());
}

void SpineInstance::ResetUIAnimation() {
  if (m_SpineObj && graphic_) graphic_->Initialize();
}

std::string_view SpineInstance::GetCurrentAniName() const { return m_MainSpineAnima ? m_MainSpineAnima->AnimationName() : ""; }

// SetDuration's value wins for every index. Without scene data, as during a load or for a canvas
// skeleton, the answer is 5 seconds, and for an index out of range 0.
float SpineInstance::Duration(int32_t p_index) const {
  if (m_UseLogicDuration) return m_Duration;
  if (!AnimaData()) return m_Default_Duration;
  return AnimationAt(p_index) ? AnimationAt(p_index)->duration : 0;
}

float SpineInstance::Duration(std::string_view name) const {
  const Animation* animation = GetAnimationByName(name);
  return animation ? animation->duration : 0;
}

bool SpineInstance::IsEnd() const {
  // Without an entry nothing has ended. A loop declared by SetDuration doesn't end either, but the
  // seconds given there aren't compared here.
  return !(m_UseLogicDuration && m_IsLoop) && m_Current && m_Current->AnimationTime() >= m_Current->AnimationEnd();
}

void SpineInstance::TimeScale(float scale) {
  if (AnimaState()) AnimaState()->TimeScale = scale;
}

bool SpineInstance::SetSkin(const std::string& skin_name, bool isUI) {
  if (isUI && UIGraphic()) {
    graphic_->InitialSkin = skin_name;
    graphic_->Player().Skin(skin_name);
  }
  if (!isUI && AnimaState()) AnimaState()->Skin(skin_name);
  // Kept after loading too: the skin set last is put on the next skeleton that LoadRes brings.
  skinNameOverLoading = skin_name;
  return true;
}

std::string_view SpineInstance::GetCurrentSkinName() const {
  if (AnimaState()) return AnimaState()->Skin();
  return graphic_ ? graphic_->Player().Skin() : skinNameOverLoading;
}

int32_t SpineInstance::SetOrder(int32_t sortorder) {
  if (!m_SpineObj) sortOrderOverLoading = sortorder;
  else if (m_renderer) m_renderer->SortingOrder(sortorder);
  return 0;
}

void SpineInstance::SetColor(float r, float g, float b, float a) {
  if (AnimaState()) AnimaState()->Color({r, g, b, a});
}

void SpineInstance::SetEffect(float r, float g, float b, float a, float phase) {
  if (!m_renderer) return;
  // Starts from the block now in use, so values other than the two fill ones survive.
  const host::PropertyBlock* now = m_renderer->GetPropertyBlock();
  m_prop = now ? *now : host::PropertyBlock();
  m_prop.SetFloat("_FillPhase", phase);
  m_prop.SetColor("_FillColor", {r, g, b, a});
  m_renderer->SetPropertyBlock(&m_prop);
}

std::tuple<host::Renderer*, host::PropertyBlock*, host::PropertyBlock*> SpineInstance::GetPropery() {
  if (!m_renderer) return {};
  return {m_renderer, &m_prop, &m_originalProp};
}

std::vector<host::Renderer*> SpineInstance::ChildRenderers() const {
  std::vector<host::Renderer*> renderers;
  if (!m_SpineObj) return renderers;
  for (host::Transform* child : m_SpineObj->transform()->Children())
    if (auto* renderer = child->GetComponent<host::Renderer>()) renderers.push_back(renderer);
  return renderers;
}

void SpineInstance::SetClipRect(float x, float y, float z, float w) {
  if (m_renderer) sharedMaterial = m_renderer->SharedMaterial();
  if (!sharedMaterial) return;
  for (host::Renderer* renderer : ChildRenderers()) {
    // Read first, since Material may give the renderer a copy of its own. A second SetClipRect
    // finds that copy on both sides and doesn't list it again for destruction.
    host::Material* before = renderer->SharedMaterial();
    host::Material* own = renderer->Material();
    if (!own) continue;
    own->SetVector("_Mask", {x, y, z, w});
    if (own != before) clipped_.emplace_back(own);
  }
}

bool SpineInstance::ResetClipRect() {
  if (!sharedMaterial) return false;
  // The children leave their copies before these are destroyed; all of them get the root
  // renderer's material.
  for (host::Renderer* renderer : ChildRenderers()) renderer->SharedMaterial(sharedMaterial);
  for (host::Material* copy : std::exchange(clipped_, {})) host::DestroyNow(copy);
  sharedMaterial = nullptr;
  return true;
}

void SpineInstance::SetParent(host::Transform* p_root) { transform()->Parent(p_root); }
void SpineInstance::SetPostion(float x, float y, float z) { transform()->Position({x, y, z}); }
void SpineInstance::SetLocalPostion(float x, float y, float z) { transform()->LocalPosition({x, y, z}); }
void SpineInstance::SetScale(float x, float y, float z) { transform()->LocalScale({x, y, z}); }
void SpineInstance::SetRotation(float x, float y, float z, float w) { transform()->Rotation({w, x, y, z}); }

void SpineInstance::LookAtTarget(float x, float y, float z, bool) {
  if (m_SpineObj) m_SpineObj->transform()->LookAt({x, y, z});
}

void SpineInstance::layer(int32_t layer) {
  if (std::exchange(m_Layer, layer) != layer) GameObjectUtil::SetLayer(gameObject(), layer);
}

}  // namespace Chess::Common
