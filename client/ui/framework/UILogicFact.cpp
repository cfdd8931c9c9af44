#include "ui/framework/UILogicFact.h"

#include <algorithm>
#include <vector>

#include "ui/framework/Frame.h"

namespace VlkGame {
namespace {

struct Entry {
  const void* registration;
  std::string templateName;
  UILogicFact::Factory factory;
};
std::vector<Entry>& Entries() {
  static auto* entries = new std::vector<Entry>;
  return *entries;
}

}  // namespace

UILogicFact::Registration::Registration(std::string templateName, Factory factory) {
  Entries().push_back({this, std::move(templateName), factory});
}
UILogicFact::Registration::~Registration() {
  std::erase_if(Entries(), [this](const Entry& entry) { return entry.registration == this; });
}

UILogicFact::Factory UILogicFact::GetInfo(const std::string& templateName) {
  auto& entries = Entries();
  auto found =
      std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) { return entry.templateName == templateName; });
  return found == entries.rend() ? nullptr : found->factory;
}

void UILogicFact::MakeUILogic(Frame& frame) {
  Factory factory = GetInfo(frame.ResName);
  if (!factory) return;
  UILogicBase* logic = factory();
  logic->Frame = &frame;
  frame.LogicHandler(logic);
  logic->Init(frame.gameObject());
  Facade::UI::InitFrame(logic);
}

}  // namespace VlkGame
