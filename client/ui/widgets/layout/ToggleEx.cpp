#include "ui/widgets/layout/ToggleEx.h"

#include "host/objects/GameObject.h"

REGISTER(ToggleEx);

void ToggleEx::Start() {
  Toggle::Start();
  if (!nodeShow && !nodeHide && !hideGraphic) return;
  OnValueChanged += {this, &ToggleEx::Apply};
  Apply(IsOn());
}

void ToggleEx::OnEnable() {
  Toggle::OnEnable();
  Apply(IsOn());
}

void ToggleEx::Apply(bool on) {
  if (nodeShow) nodeShow->gameObject()->SetActive(on);
  if (nodeHide) nodeHide->gameObject()->SetActive(!on);
  if (hideGraphic) hideGraphic->CrossFadeAlpha(on ? 0 : 1, 0, true);
}

void ToggleEx::Fields(host::FieldList& f) {
  Toggle::Fields(f);
  f("nodeShow", nodeShow);
  f("nodeHide", nodeHide);
  f("hideGraphic", hideGraphic);
}
