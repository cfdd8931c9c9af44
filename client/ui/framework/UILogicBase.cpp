/*
 * Runs the code behind a screen: it binds controls to their nodes, passes show, hide, update,
 * event and language calls on to them, and opens and closes sub-screens along with the screen.
 * Init has to come first, as it sets the root in which nodes are looked up. OnShowModal wraps
 * OnShow with the notices to the UI facade. The list of sub-screens lies in the frame, so without
 * a frame it reads as empty and changes to it are dropped.
 */
#include "ui/framework/UILogicBase.h"

#include "host/canvas/Canvas.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/UIControllerBinding.h"
#include "ui/framework/controls/GameButton.h"

using host::GameObject;
using VlkGame::Facade::UI;

namespace VlkGame {
namespace {

// A bar that several screens have in common stays while one of them is open.
bool BelongsToOther(const Frame* closing, const std::string& subScreen) {
  // Another screen holds the bar only if it is open and lists it with the Show flag; one that
  // lists it just for Hide doesn't keep it up.
  return std::ranges::any_of(UI::GetFrames(), [&](const Frame* frame) {
    return frame != closing && frame->IsOpen() && std::ranges::any_of(frame->SubUILogicList, [&](const SubUIlogicInfo& sub) {
             return sub.SubLogicName == subScreen && (sub.SynType & ESubLogicType::Show);
           });
  });
}

}  // namespace

const std::string& UILogicBase::TemplateName() const {
  // The result is a reference, so the empty name needs storage that outlives the call.
  static const std::string none;
  return Frame ? Frame->ResName : none;
}
host::RectTransform* UILogicBase::Transform() const { return root_ ? root_->transform()->rectTransform() : nullptr; }
host::Canvas* UILogicBase::Canvas() const { return Frame ? Frame->Canvas() : nullptr; }
host::CanvasScaler* UILogicBase::CanvasScaler() const { return root_ ? root_->GetComponent<host::CanvasScaler>() : nullptr; }

void UILogicBase::Init(GameObject* root) {
  root_ = root;
  // The switch decides what Make and TryMake look up with. UIControllerList fetches the component
  // from the root by itself, whatever is set here.
  if (UI::Externals::UseUIBindingInfo) binding_ = root->GetComponent<UIControllerBinding>();
  OnInit();
}
void UILogicBase::OnInit() { UILogicFact::AutoBindUIAndLisenter(*this, this, root_); }

bool UILogicBase::Make(std::string_view id, const Ptr<GameUIComponent>& control, GameObject* parent) {
  // Set before AddComponent, which turns down a control that belongs to another logic. A control
  // whose Init fails is never added, so it gets no updates.
  control->LogicHandler = this;
  if (!control->Init(id, parent ? parent : root_.get(), binding_)) return false;
  AddComponent(control);
  return true;
}
bool UILogicBase::Make(GameObject* node, const Ptr<GameUIComponent>& control) {
  if (!node) return false;
  control->LogicHandler = this;
  control->Init(node);
  AddComponent(control);
  return true;
}

void UILogicBase::AddComponent(const Ptr<GameUIComponent>& control) {
  // One that is held already isn't added again, or it would be updated and disposed twice.
  if (control->LogicHandler == this && !components_.Contains(control.get())) components_.Add(control);
}
void UILogicBase::RemoveComponent(const GameUIComponent* control) { components_.Remove(control); }

UILogicBase::Ptr<GameUIComponent> UILogicBase::GetComponentByObject(const GameObject* node) const {
  // Looks through the screen's own controls only, not those inside them.
  for (const auto& control : components_.All())
    if (control->gameObject == node) return control;
  return nullptr;
}

void UILogicBase::ShowPanelExclusively(GameUIComponent* control) {
  if (!control || !control->gameObject) return;
  host::Transform* parent = control->gameObject->transform()->Parent();
  // Goes by the controls of this screen: a sibling node that has no control here stays as it is.
  components_.Each([&](GameUIComponent& other) {
    if (&other != control && other.gameObject && other.gameObject->transform()->Parent() == parent) other.Visible(false);
  });
  control->Visible(true);
}

void UILogicBase::HandlerEvent(int eventID, const std::any& parameter) {
  ReciveEvent(eventID, parameter);
  // Runs over a copy, since a handler may call AddCareEventComponent and make the vector move its
  // contents. The entries are Refs that don't keep a control alive, hence the test before each
  // call.
  for (const auto& control : std::vector(careEventComponents_))
    if (control) control->ReciveEvent(eventID, parameter);
}
void UILogicBase::AddCareEventComponent(const Ptr<GameUIComponent>& control) {
  if (!control) return;
  if (std::ranges::find(careEventComponents_, control.get(), &Ref<GameUIComponent>::get) == careEventComponents_.end())
    careEventComponents_.push_back(control.get());
}

GameObject* UILogicBase::FindChild(GameObject* node, std::string_view path) {
  host::Transform* found = node ? node->transform()->Find(path) : nullptr;
  return found ? found->gameObject() : nullptr;
}
GameObject* UILogicBase::AddChild(GameObject* parent, const GameObject* templateObject) {
  if (!templateObject) return nullptr;
  GameObject* instance = GameObject::Instantiate(templateObject, parent ? parent->transform() : nullptr);
  if (!parent) return instance;
  host::Transform* place = instance->transform();
  // Puts the copy at the parent's origin, unturned and at scale 1, whatever the template had. A
  // copy without a parent has returned above and keeps the template's placement and layer.
  place->LocalPosition(host::Vec3(0));
  place->LocalRotation({1, 0, 0, 0});
  place->LocalScale(host::Vec3(1));
  instance->Layer(parent->Layer());
  return instance;
}
void UILogicBase::StartUICoroutine(host::Routine routine) {
  // The handle is kept for Dispose, which stops what still runs.
  routines_.push_back(FrameMgr::Inst().StartCoroutine(std::move(routine)));
}

bool UILogicBase::OnShowModal(const std::any& param, bool) {
  if (!root_) return true;
  if (!Frame->IsPreLoad) UI::OnOpenFrameBeforeOnShow(TemplateName());
  // The notice before it may have closed the screen, and then OnShow must not run. The same test
  // after OnShow keeps OnOpenFrame from announcing a screen that closed itself.
  if (!Frame || !Frame->IsOpen()) return false;
  OnShow(param);
  if (!Frame || !Frame->IsOpen()) return false;
  if (!Frame->IsPreLoad) UI::OnOpenFrame(TemplateName());
  return true;
}

void UILogicBase::OnShow(const std::any& param) {
  if (Frame && Frame->IsPreLoad) return;  // they come when the player sees the screen
  components_.Show(param);
  // A copy, because opening a sub-screen may run code that adds to this list or removes from it.
  for (const SubUIlogicInfo& sub : std::vector(SubUILogicList())) ShowSubUI(sub);
}
void UILogicBase::OnShowAgain(const std::any&) { UI::OnShowAgain(TemplateName()); }

void UILogicBase::OnHide() {
  UI::OnPreCloseFrame(TemplateName());
  components_.Hide();
  // A shared bar goes with the last screen that holds it. With A and B open and both listing it
  // with all flags, closing A leaves it up for B; closing B then finds no other holder and hides
  // it.
  for (const SubUIlogicInfo& sub : std::vector(SubUILogicList()))
    if ((sub.SynType & ESubLogicType::Hide) && !BelongsToOther(Frame, sub.SubLogicName)) UI::HideUI(sub.SubLogicName);
  // Comes last, when the controls and sub-screens have had their hide calls.
  HideAction();
}

void UILogicBase::Update() {
  components_.Each([](GameUIComponent& control) {
    if (control.CachedVisible()) control.OnUpdate();
  });
}
void UILogicBase::LateUpdate() {
  components_.Each([](GameUIComponent& control) {
    if (control.CachedVisible()) control.OnLateUpdate();
  });
}

void UILogicBase::Dispose() {
  // The handles are moved out first, so a StartUICoroutine during the loop can't change the vector
  // it runs over.
  for (host::RoutineHandle routine : std::exchange(routines_, {})) FrameMgr::Inst().StopCoroutine(routine);
  components_.Each([](GameUIComponent& control) { control.Dispose(false); });
  components_.Clear();
  careEventComponents_.clear();
}

void UILogicBase::OnCanvasEnableChange(bool enable) {
  OnChangeCanvasEnableEvent(enable);
  (enable ? UI::OnOpenFrameCanvas : UI::OnCloseFrameCanvas)(this);
  components_.Each([&](GameUIComponent& control) { control.OnCanvasEnableChange(enable); });
}

void UILogicBase::OnLanguageChanged() {
  components_.Each([](GameUIComponent& control) {
    if (control.gameObject && !dynamic_cast<GameSceneUIComponent*>(&control)) control.OnLanguageChanged();
  });
}

void UILogicBase::CloseFrame(const std::any& returnValue, bool destroy, bool clearOpenBy) {
  UI::HideUI(TemplateName(), returnValue, destroy, clearOpenBy);
}
void UILogicBase::SetCloseBtnID(std::string_view id) {
  // Where the id names no node, Make gives none and nothing is hooked up.
  if (auto close = Make<GameButton>(id)) close->AddClickCallBack({this, &UILogicBase::onClickClose});
}

const std::vector<SubUIlogicInfo>& UILogicBase::SubUILogicList() const {
  static const std::vector<SubUIlogicInfo> none;
  return Frame ? Frame->SubUILogicList : none;
}
void UILogicBase::SubUILogicList(std::vector<SubUIlogicInfo> list) {
  if (Frame) Frame->SubUILogicList = std::move(list);
}
void UILogicBase::AddSubUILogic(const std::string& name, int synType) {
  if (!Frame) return;
  auto& list = Frame->SubUILogicList;
  // A name that is listed already keeps its old flags: adding it with Hide after it was added with
  // Total leaves Total.
  if (name.empty() || std::ranges::find(list, name, &SubUIlogicInfo::SubLogicName) != list.end()) return;
  list.push_back({name, synType});
  VlkGame::Frame* sub = UI::GetFrame(name);
  // A preloaded screen only notes the name, and OnShow opens it later. A sub-screen that is open
  // already isn't shown again, so its ParentLogicInfo stays as it was.
  if (!Frame->IsPreLoad && !(sub && sub->IsOpen())) ShowSubUI({name, synType});
}
void UILogicBase::ShowSubUI(const SubUIlogicInfo& sub) {
  // Total is -1, which has all bits set, so it passes each flag test. Hide alone gives 2 & 1 = 0
  // and returns here.
  if (!(sub.SynType & ESubLogicType::Show)) return;
  UI::ShowUI(sub.SubLogicName);
  // The frame is asked for only after ShowUI, which may be what creates it. If there is still
  // none, no parent is noted.
  if (VlkGame::Frame* shown = UI::GetFrame(sub.SubLogicName)) shown->ParentLogicInfo = {Frame, sub.SynType};
}
void UILogicBase::RemoveSubUILogic(const std::string& name) {
  if (!Frame) return;
  auto& list = Frame->SubUILogicList;
  auto found = std::ranges::find(list, name, &SubUIlogicInfo::SubLogicName);
  if (found == list.end()) return;
  SubUIlogicInfo sub = std::move(*found);  // `name` may be its own
  list.erase(found);
  if ((sub.SynType & ESubLogicType::Hide) && !BelongsToOther(Frame, sub.SubLogicName)) UI::HideUI(sub.SubLogicName);
}

void UILogicBase::ShowFrameByPanel(const std::string& name, const std::any& param, const std::any& backParam) {
  UI::ShowUI(name, param, {TemplateName(), backParam});
}

}  // namespace VlkGame
