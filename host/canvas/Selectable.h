#pragma once
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/canvas/UIBehaviour.h"

namespace host {

class Graphic;
class Sprite;

struct ColorBlock {
  host::Color normal, highlighted{0.96f, 0.96f, 0.96f, 1}, pressed{0.78f, 0.78f, 0.78f, 1}, selected{0.96f, 0.96f, 0.96f, 1},
      disabled{0.78f, 0.78f, 0.78f, 0.5f};
  float colorMultiplier = 1, fadeDuration = 0.1f;
  bool operator==(const ColorBlock&) const = default;
  void Fields(FieldList& f);
};

// What an image shows in place of its own sprite; none leaves that.
struct SpriteState {
  Ref<Sprite> highlighted, pressed, selected, disabled;
  void Fields(FieldList& f);
};

// Base of the controls: tints a graphic, or swaps its sprite, by what the pointer does.
class Selectable : public UIBehaviour,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public ISelectHandler,
                   public IDeselectHandler {
  DESCRIBE(Selectable, UIBehaviour)

 public:
  enum class TransitionKind { None, ColorTint, SpriteSwap };

  bool Interactable() const { return interactable_; }
  void Interactable(bool interactable);
  // Also asks the canvas groups above.
  virtual bool IsInteractable() const { return interactable_ && groupsAllow_; }

  TransitionKind Transition() const { return transition_; }
  void Transition(TransitionKind transition);
  const ColorBlock& Colors() const { return colors_; }
  void Colors(const ColorBlock& colors);
  const SpriteState& Sprites() const { return sprites_; }
  void Sprites(const SpriteState& sprites);
  // The graphic on the object, unless set.
  Graphic* TargetGraphic() const;
  void TargetGraphic(Graphic* graphic);

  void Select();

  void OnPointerDown(PointerEventData& data) override;
  void OnPointerUp(PointerEventData& data) override;
  void OnPointerEnter(PointerEventData& data) override;
  void OnPointerExit(PointerEventData& data) override;
  void OnSelect(BaseEventData& data) override;
  void OnDeselect(BaseEventData& data) override;
  virtual void OnCanvasGroupChanged();

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;
  void ShowState(bool instant);

 private:
  void SwapSprite(Sprite* sprite);

  bool interactable_ = true, groupsAllow_ = true, pressed_ = false, inside_ = false, selected_ = false;
  TransitionKind transition_ = TransitionKind::ColorTint;
  ColorBlock colors_;
  SpriteState sprites_;
  Ref<Graphic> target_;
};

class Button : public Selectable, public IPointerClickHandler {
  DESCRIBE(Button, Selectable)

 public:
  Action<> OnClick;
  void OnPointerClick(PointerEventData& data) override;
};

class ToggleGroup;

class Toggle : public Selectable, public IPointerClickHandler {
  DESCRIBE(Toggle, Selectable)

 public:
  Action<bool> OnValueChanged;

  bool IsOn() const { return on_; }
  void IsOn(bool on) { Set(on, true); }
  void SetIsOnWithoutNotify(bool on) { Set(on, false); }
  // The check mark: fades in and out.
  host::Graphic* Graphic() const { return graphic_; }
  void Graphic(host::Graphic* graphic);
  // Of the toggles in a group at most one is on.
  ToggleGroup* Group() const { return group_; }
  void Group(ToggleGroup* group);

  void OnPointerClick(PointerEventData& data) override;
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const Copies& copies) override;
  virtual void ShowMark(bool instant);  // as it is now

 private:
  friend class ToggleGroup;
  void Set(bool on, bool notify);
  bool on_ = false, joined_ = false;
  int chosen_ = 0;  // the higher, the later it was switched on; 0 for one that came so
  Ref<host::Graphic> graphic_;
  Ref<ToggleGroup> group_;
};

class ToggleGroup : public UIBehaviour {
  DESCRIBE(ToggleGroup, UIBehaviour)

 public:
  // Whether the one that is on can be switched off by hand.
  bool AllowSwitchOff() const { return allowSwitchOff_; }
  void AllowSwitchOff(bool allow) { allowSwitchOff_ = allow; }
  void Fields(FieldList& f) override { f("allowSwitchOff", allowSwitchOff_); }

 private:
  friend class Toggle;
  void SwitchedOn(const Toggle* toggle, bool notify);
  bool AnyTogglesOn() const;
  bool AnyChosenAfter(const Toggle* toggle) const;
  bool allowSwitchOff_ = false;
  std::vector<Toggle*> toggles_;
};

}  // namespace host
