/*
 * Keeps a toggle's extra looks in step with its state each time the mark is shown.
 */
#include "ui/widgets/layout/ToggleEx.h"

#include "host/objects/GameObject.h"

REGISTER(ToggleEx);

void ToggleEx::ShowMark(bool instant) {
  Toggle::ShowMark(instant);
  if (nodeShow) nodeShow->gameObject()->SetActive(IsOn());
  if (nodeHide) nodeHide->gameObject()->SetActive(!IsOn());
  // Hidden by alpha alone: unlike the two nodes, its object stays active.
  if (hideGraphic) hideGraphic->CrossFadeAlpha(IsOn() ? 0 : 1, 0, true);
}

void ToggleEx::Fields(host::FieldList& f) {
  Toggle::Fields(f);
  f("nodeShow", nodeShow);
  f("nodeHide", nodeHide);
  f("hideGraphic", hideGraphic);
}
