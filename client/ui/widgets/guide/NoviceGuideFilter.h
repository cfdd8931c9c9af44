#pragma once
#include <map>

#include "host/base/Action.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"

namespace SlgGame {

// The tutorial's mask. It darkens all but ValidRect, which may lie on any canvas, and frames that with its sliced sprite.
// It takes presses and clicks, and passes them on to what lies beneath: beside the hole only while the step is free.
// It doesn't follow a target that moves: set ShowMask again.
class NoviceGuideFilter : public host::Image,
                          public host::IPointerClickHandler,
                          public host::IPointerDownHandler,
                          public host::IPointerUpHandler {
  DESCRIBE(NoviceGuideFilter, host::Image)

 public:
  using Data = host::PointerEventData;

  Ref<host::RectTransform> ValidRect;  // without one, every point is beside the hole
  bool IgnorePassEvent = false;        // nothing is passed on
  bool OnlyRaycastTarget = false;      // where the target itself is hit, nothing in front of it hears
  // With either, nothing beside the hole reacts.
  std::string LockUIPrefabName;
  bool IsForceGuide = false;
  Action<const std::string&> LockUIError;  // for the owner
  Action<float, float> OnTouch;            // where on the screen, after every click

  bool ShowMask() const { return _showMask; }
  void ShowMask(bool show);
  bool CheckValid(bool /*callBack*/) const { return true; }

  void OnPointerClick(Data& data) override;
  void OnPointerDown(Data& data) override;
  void OnPointerUp(Data& data) override;

  template <class Handler>
  void OnPassEvent(Data& data, void (Handler::*event)(Data&), bool isPointerDown) {
    Pass(RouteOf(data), data, event, isPointerDown);
  }

  static void AddQuad(host::UIMesh& mesh, const host::Vec2& posMin, const host::Vec2& posMax, host::Color32 color,
                      const host::Vec2& uvMin, const host::Vec2& uvMax) {
    mesh.AddQuad(posMin, posMax, color, uvMin, uvMax);
  }
  // Left, bottom, right, top: both ends of an axis shrink alike where the target has no room for them.
  host::Vec4 GetAdjustedBorders(host::Vec4 border, const host::Rect& adjustedRect) const;
  void Fields(host::FieldList& f) override;

 protected:
  void OnPopulateMesh(host::UIMesh& mesh) override;
  void OnDisable() override;

 private:
  // Who gets an event: the first handler from one object upwards, and then one object by itself.
  struct Route {
    Ref<host::GameObject> upwards, alone;
  };
  template <class Handler>
  void Pass(const Route& route, Data& data, void (Handler::*event)(Data&), bool isPointerDown) {
    using host::EventSystem;
    Ref<host::GameObject> took = EventSystem::HandlerOf<Handler>(route.upwards);
    if (took == gameObject()) took = nullptr;  // it would pass the event on for ever
    EventSystem::Execute(took.get(), data, event);
    if (!route.alone.Same(took)) EventSystem::Execute(route.alone.get(), data, event);
    if (isPointerDown) _cachePointerPress[data.pointerId] = {took, route.alone};
  }
  static Route ClickedBy(const Route& route);
  void LetGo();
  Route RouteOf(const Data& data) const;
  Route RouteInHole(const std::vector<host::RaycastResult>& hits) const;
  void AddFrame(host::UIMesh& mesh, host::Vec2& low, host::Vec2& high) const;

  bool _showMask = false;
  std::map<int, Route> _cachePointerPress;  // who heard a pointer's press hears its release, wherever that is
  std::map<int, Route> _clicks;             // whom a pointer would have clicked where it was pressed
};

}  // namespace SlgGame
