#pragma once
// Named looks of one area of a screen: a tab that is chosen or not, a card that is locked, open or done. The template lists
// for each look what the nodes of the area are like then:
//
//   "UIState": { "defaults": ["Lock", "Glow"], "runtimeStates": [
//     { "stateName": "locked", "stateEnable": [{ "gameObject": "Lock" }],
//       "stateImage": [{ "gameObject": "Back", "sprite": "card-grey.png" }] } ] }
#include <memory>
#include <span>
#include <unordered_map>

#include "host/canvas/Image.h"
#include "host/draw/Sprite.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

class GameImage;
class GameLabel;

// What a studio's tool asks of components when it exports an edited template. The game itself never does.
class IExportView {
 public:
  virtual ~IExportView() = default;
  virtual std::string_view ExportClass() const = 0;  // the control that this node gets
};
class IExportPostProcess {
 public:
  virtual ~IExportPostProcess() = default;
  virtual void PostProcess() = 0;
};

class UIState : public host::Component, public IExportView, public IExportPostProcess {
  DESCRIBE(UIState, host::Component)

 public:
  using GameObject = host::GameObject;
  using Control = std::shared_ptr<GameUIComponent>;

  // A named look: what each kind of entry says of its nodes.
  template <class Enable, class Pos, class Image, class TextMesh, class Tween, class Anim>
  struct Look {
    std::string stateName;
    std::vector<Enable> stateEnable;
    std::vector<Pos> statePos;
    std::vector<Image> stateImage;
    std::vector<TextMesh> stateTextMesh;
    std::vector<Tween> stateTween;
    std::vector<Anim> stateAnim;
    void Fields(host::FieldList& f) {
      f("stateName", stateName);
      f("stateEnable", stateEnable);
      f("statePos", statePos);
      f("stateImage", stateImage);
      f("stateTextMesh", stateTextMesh);
      f("stateTween", stateTween);
      f("stateAnim", stateAnim);
    }
  };

  struct GameStateEnable {
    Ref<GameObject> gameObject;
    bool enable = true;
    void Fields(host::FieldList& f);
    void Set(GameUIComponent* control) const;
  };
  struct GameStatePos {
    Ref<GameObject> gameObject;
    host::Vec3 anchoredPosition{0};
    host::Vec2 sizeDelta{0};
    host::Vec3 roation{0}, scale{1};  // degrees
    void Fields(host::FieldList& f);
    void Set(GameUIComponent* control) const;
  };
  struct GameStateImage {
    Ref<GameObject> gameObject;
    std::string sprite;  // empty leaves the one it has
    host::Color color;
    bool isNativeSize = false;
    void Fields(host::FieldList& f);
    void Set(GameImage* image) const;
  };
  struct GameStateTextMesh {
    Ref<GameObject> gameObject;
    host::Color color;
    int fontSize = 0;  // 0 leaves the size it has
    bool isChangeContent = false;
    std::string content;
    void Fields(host::FieldList& f);
    void Set(GameLabel* label) const;
  };
  // Plays the tweens of a node.
  struct GameStateTween {
    Ref<GameObject> tweener;
    bool activate = true, isReset = true, isTweenForwardOrReverse = true, inclueChild = true;
    bool playFinishHide = false;  // the node is switched off after the longest
    void Fields(host::FieldList& f);
    std::vector<Ref<VkGUI::UITweener>> Tweens() const;
    float Set(GameUIComponent* control) const;  // how many seconds they take
  };
  // Plays the default clips of a node's animations from their start.
  struct GameStateAnim {
    Ref<GameObject> gameObject;
    bool activate = true;  // for the editor: the clips play all the same
    bool inclueChild = true;
    void Fields(host::FieldList& f);
    float Set(GameUIComponent* control) const;  // how many seconds the longest takes
  };
  using RuntimeState = Look<GameStateEnable, GameStatePos, GameStateImage, GameStateTextMesh, GameStateTween, GameStateAnim>;

  // The same as a template's author edits it, with components and assets in place of names. Set shows an entry at once.
  struct StateEnable {
    bool foldout = true;  // these two are for the editor's list alone
    std::string name = "显隐组件";
    bool enable = true;
    Ref<GameObject> gameObject;
    void Fields(host::FieldList& f);
    void Set() const;
    GameStateEnable Runtime() const;
  };
  struct StatePos {
    bool foldout = true;
    std::string name = "变换组件";
    Ref<host::RectTransform> rectTransform;
    host::Vec3 anchoredPosition{0};
    host::Vec2 sizeDelta{0};
    host::Vec3 roation{0}, scale{1};
    void Fields(host::FieldList& f);
    void Set() const;
    GameStatePos Runtime() const;
  };
  struct StateImage {
    bool foldout = true;
    std::string name = "图片组件";
    Ref<host::Image> image;
    Ref<host::Sprite> sprite;
    host::Color color;
    bool isNativeSize = false;
    void Fields(host::FieldList& f);
    void Set() const;
    GameStateImage Runtime() const;
  };
  struct StateTextMesh {
    bool foldout = true;
    std::string name = "字体组件";
    Ref<GameObject> gameObject;
    host::Color color;
    bool isChangeContent = false;
    std::string content;
    int fontSize = 0;
    void Fields(host::FieldList& f);
    void Set() const;
    GameStateTextMesh Runtime() const;
  };
  struct StateTween : GameStateTween {
    bool foldout = true;
    std::string name = "补间动画组件";
    void Set() const { GameStateTween::Set(nullptr); }
    GameStateTween Runtime() const { return tweener ? GameStateTween(*this) : GameStateTween(); }
  };
  struct StateAnim : GameStateAnim {
    bool foldout = true;
    std::string name = "Anim动画组件";
    void Set() const { GameStateAnim::Set(nullptr); }
    GameStateAnim Runtime() const { return gameObject ? GameStateAnim(*this) : GameStateAnim(); }
  };
  using State = Look<StateEnable, StatePos, StateImage, StateTextMesh, StateTween, StateAnim>;

  int stateIndex = 0;         // which one the template shows as it is
  std::vector<State> states;  // only in a template that is being edited
  std::vector<RuntimeState> runtimeStates;
  std::vector<Ref<GameObject>> defaults;  // hidden in every state that doesn't mention them
  float duration = 0;                     // seconds that the tweens and clips of the last state take

  // False where there is no such state. `callback` runs once its tweens are over.
  bool SetState(std::string_view name, const Func<void>& callback = {});
  bool SetState(int index, const Func<void>& callback = {});

  // Controls that are there already, so that the nodes are changed through them.
  void Bind(std::span<const Control> controls);
  // The control of a node, made when there is none of that class.
  template <class T>
  std::shared_ptr<T> Make(GameObject* node) {
    for (const Bound& bound : bound_)
      if (bound.node == node)
        if (auto control = std::dynamic_pointer_cast<T>(bound.control)) return control;
    auto control = GameUIComponent::New<T>();
    control->Init(node);
    bound_.push_back({node, control});
    return control;
  }

  std::string_view ExportClass() const override { return "GameUIState"; }
  void PostProcess() override;  // makes the runtime states of the edited ones, which go

  void Fields(host::FieldList& f) override;

 protected:
  void OnCopied(const host::Copies& copies) override;

 private:
  struct Bound {
    Ref<GameObject> node;
    Control control;
  };
  GameUIComponent* ControlOf(const GameObject* node) const;
  // Ends the tweens after which the last look hides the node, and undoes what they did to it.
  void TakeBackFarewell(GameObject* node);

  std::vector<Bound> bound_;
  // By the nodes that a look hides in the end: the tweens that play on them before.
  std::unordered_map<Ref<GameObject>, std::vector<Ref<VkGUI::UITweener>>, host::RefHash, host::RefSame> farewells_;
};

// Names that set the states of several areas at once.
class UIStateGroup : public host::Component, public IExportView {
  DESCRIBE(UIStateGroup, host::Component)

 public:
  struct StateItem {
    Ref<UIState> state;
    std::string selectName;
    void Fields(host::FieldList& f);
  };
  struct State {
    std::string stateName;
    std::vector<StateItem> stateItems;
    void Fields(host::FieldList& f);
  };

  int stateIndex = 0;
  std::vector<State> states;
  std::string currentGroup;  // set last

  bool SetGroup(std::string_view name, const Func<void>& callback = {});
  std::string_view ExportClass() const override { return "GameGroup"; }
  void Fields(host::FieldList& f) override;
};

// The controls of nodes that have a UIState or a UIStateGroup.
class GameUIState : public GameUIComponent {
 public:
  const std::string& currentState() const { return currentState_; }
  bool SetState(std::string_view name, const Func<void>& callback = {});
  void Bind(std::span<const UIState::Control> controls) {
    if (state_) state_->Bind(controls);
  }
  void OnInit() override;

 private:
  Ref<UIState> state_;
  std::string currentState_;
};
class GameGroup : public GameUIComponent {
 public:
  const std::string& currentState() const { return currentState_; }
  bool SetGroup(std::string_view name, const Func<void>& callback = {});
  void OnInit() override;

 private:
  Ref<UIStateGroup> group_;
  std::string currentState_;
};

}  // namespace VlkGame
