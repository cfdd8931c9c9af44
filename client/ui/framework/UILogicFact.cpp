/*
 * Ties template names to the factories of screen classes and gives a loaded frame its logic.
 * Registration objects and RegUILogic append to one list, and lookups search it from the back, so
 * the latest entry wins and its removal brings back the one before. MakeUILogic creates the logic,
 * puts it into the frame, sets it up and then announces it.
 */
#include "ui/framework/UILogicFact.h"

#include <algorithm>
#include <vector>

#include "engine/core/D.h"
#include "ui/framework/Frame.h"
#include "ui/framework/UIControllerList.h"

namespace VlkGame {
namespace {

struct Entry {
  const void* registration;  // none: by RegUILogic
  std::string templateName;
  UILogicFact::Factory factory;
  const std::type_info* type;
};
// Made on first use, because static registrations in different .cpp files run in no fixed order.
// It is never freed, so their destructors can still reach it at exit.
std::vector<Entry>& Entries() {
  static auto* entries = new std::vector<Entry>;
  return *entries;
}

}  // namespace

UILogicFact::Registration::Registration(std::string templateName, Factory factory, const std::type_info* type) {
  Entries().push_back({this, std::move(templateName), factory, type});
}
UILogicFact::Registration::~Registration() {
  // Goes by the address of the registration, not by the name, so other entries for the same
  // template stay.
  std::erase_if(Entries(), [this](const Entry& entry) { return entry.registration == this; });
}

void UILogicFact::RegUILogic(const std::string& templateName, Factory factory) {
  // No type is kept, so PreloadUIComponents can't find a class that was registered only here.
  Entries().push_back({nullptr, templateName, factory, nullptr});
}
void UILogicFact::Dispose() {
  std::erase_if(Entries(), [](const Entry& entry) { return !entry.registration; });
  UIControllerList::DropSpares();
}

UILogicFact::Factory UILogicFact::GetInfo(const std::string& templateName) {
  auto& entries = Entries();
  // With X and then Y registered for one template, the reverse search meets Y first.
  auto found =
      std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) { return entry.templateName == templateName; });
  return found == entries.rend() ? nullptr : found->factory;
}

UILogicBase* UILogicFact::createLogic(Frame& frame) {
  Factory factory = GetInfo(frame.ResName);
  UILogicBase* logic = factory ? factory() : nullptr;
  // Needed before Init, whose hooks may ask for the canvas or the sub-screens through it.
  if (logic) logic->Frame = &frame;
  return logic;
}
void UILogicFact::MakeUILogic(Frame& frame) {
  UILogicBase* logic = createLogic(frame);
  if (!logic) return;
  frame.LogicHandler(logic);
  logic->Init(frame.gameObject());
  Facade::UI::InitFrame(logic);
}
void UILogicFact::EnableFrame(Frame& frame, bool enable) {
  if (frame.Canvas()) frame.Canvas()->Enabled(enable);
}

void UILogicFact::AutoBindUIAndLisenter(UILogicBase& owner, UILogicBase* logic, host::GameObject* root) {
  if (root && logic && logic->NeedAutoBindUIAndLisenter) UIControllerList::Bind(owner, logic, root);
}
void UILogicFact::AutoBindUIAndLisenter(GameUIComponent& owner, UILogicBase* logic, host::GameObject* root) {
  // Unlike a screen, a control may be bound without a logic; the switch is asked only where there
  // is one.
  if (root && (!logic || logic->NeedAutoBindUIAndLisenter)) UIControllerList::Bind(owner, logic, root);
}

void UILogicFact::PreloadUIComponents(const std::string& fullName) {
  auto found = std::find_if(Entries().rbegin(), Entries().rend(),
                            [&](const Entry& entry) { return entry.type && host::FullName(*entry.type) == fullName; });
  if (found == Entries().rend()) return D::Error("PreloadUIComponents not found cache: {0}", fullName);
  UILogicBase* model = found->factory();  // only an object can list its fields
  // Without a root the list stores the controls itself and leaves the model's fields empty, so the
  // model can be destroyed at once.
  UIControllerList::MakeSpares(*model);
  host::DestroyNow(model);
}

}  // namespace VlkGame
