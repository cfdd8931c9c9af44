/*
 * Registers the marker components and fills in two of them: one lists a whole branch of nodes to
 * leave unbound, the other records where a node lies as a path of names joined by colons.
 */
#include "ui/widgets/helpers/ExportMarkers.h"

REGISTER(SlgGame::ExportCodeNameHasChild);
REGISTER(SlgGame::ExportCodeName);
REGISTER(SlgGame::DisableExportCode);
REGISTER(WaitAppendUIBindingTemlateTag);
REGISTER(SGUITes);

std::vector<host::Transform*> SlgGame::DisableExportCode::IgnoreUI() const {
  auto all = gameObject()->GetComponentsInChildren<host::Transform>(true);
  // The search already yields the node itself, so it stands in the list twice, first and last.
  all.push_back(transform());
  return all;
}

void WaitAppendUIBindingTemlateTag::ReCreatePath(host::Transform* root) {
  if (root) TakePath(root);
}
void WaitAppendUIBindingTemlateTag::TakePath(const host::Transform* root) {
  host::Transform* top = transform();
  UIPath = Name();
  // A root that doesn't lie above the node never matches, and the climb ends at the top.
  while (top != root && top->Parent() && top->Parent()->Name() != "Canvas (Environment)") {
    top = top->Parent();
    UIPath = top->Name() + ":" + UIPath;
  }
  Root = top;
}
void WaitAppendUIBindingTemlateTag::Fields(host::FieldList& f) {
  f("Root", Root);
  f("UIPath", UIPath);
  f("NeedRecreatePath", NeedRecreatePath);
  f("UIClassFullName", UIClassFullName);
}
