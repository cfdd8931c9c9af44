/*
 * Darkens the screen around a target, frames it, and decides who beneath the mask hears a press or
 * click. RouteOf picks the receivers by a hole test and a raycast, with RouteInHole for points
 * over the target, and Pass delivers to them. A press leaves two records: _cachePointerPress for
 * its release and _clicks to check the click against. Disabling the mask releases what is still
 * pressed.
 */
#include "ui/widgets/guide/NoviceGuideFilter.h"

#include "engine/core/D.h"
#include "host/draw/Camera.h"
#include "host/draw/Sprite.h"
#include "ui/framework/FrameMgr.h"
#include "ui/widgets/guide/Hole.h"

using host::Vec2;
using host::Vec4;
using VlkGame::D;

namespace SlgGame {

REGISTER(NoviceGuideFilter);

void NoviceGuideFilter::ShowMask(bool show) {
  // Marked even if the value stays the same, since a repeated call is what makes the hole catch up
  // with its target.
  SetVerticesDirty();
  _showMask = show;
}

void NoviceGuideFilter::OnPopulateMesh(host::UIMesh& mesh) {
  if (!_showMask) return;
  host::Sprite* sprite = Drawn();
  const host::Rect& all = rectTransform()->Rect();
  host::Color32 color = host::ToColor32(Color());
  // The dark comes from just inside the frame's corner.
  Vec2 texel = sprite ? glm::mix(Vec2(sprite->OuterUv()), Vec2(sprite->InnerUv()), 0.1f) : Vec2(0);
  if (!ValidRect)
    return sprite ? AddQuad(mesh, {all.x, all.y}, {all.xMax(), all.yMax()}, color, texel, texel) : Image::OnPopulateMesh(mesh);

  host::Camera* camera = VlkGame::FrameMgr::Inst().uiCamera;
  // Starting from the extremes, the first corner replaces both. The target's corners go through
  // screen space into this rectangle's, and a turned target gets the upright box around it.
  Vec2 low(std::numeric_limits<float>::max()), high = -low;
  for (const host::Vec3& corner : ValidRect->WorldCorners()) {
    Vec2 point(0);
    rectTransform()->ScreenToLocal(host::RectTransform::WorldToScreen(camera, corner), camera, point);
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  // Must come before the strips: it widens low and high by the borders. With borders of 10, a hole
  // from 0 to 100 leaves the strips to start at -10 and 110, clear of the frame.
  if (sprite) AddFrame(mesh, low, high);
  VkGUI::AddStripsAroundHole(mesh, all, low, high, color, texel);
}

// The sprite's middle cell covers the hole, which grows by the borders.
void NoviceGuideFilter::AddFrame(host::UIMesh& mesh, Vec2& low, Vec2& high) const {
  const host::Sprite& sprite = *Drawn();
  Vec4 border = GetAdjustedBorders(sprite.Border() / PixelsPerUnit(), ValidRect->Rect()),
       padding = sprite.Padding() / PixelsPerUnit();
  Vec2 outerLow = low - Vec2(border), outerHigh = high + Vec2(border.z, border.w);
  const Vec4 &outer = sprite.OuterUv(), &inner = sprite.InnerUv();
  // Four cuts along each axis make three by three cells. Padding moves only the outermost cuts
  // inwards.
  const Vec2 at[] = {outerLow + Vec2(padding), low, high, outerHigh - Vec2(padding.z, padding.w)};
  const Vec2 uv[] = {{outer.x, outer.y}, {inner.x, inner.y}, {inner.z, inner.w}, {outer.z, outer.w}};
  for (int x = 0; x < 3; ++x)
    for (int y = 0; y < 3; ++y)
      AddQuad(mesh, {at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y}, host::ToColor32(Color()), {uv[x].x, uv[y].y},
              {uv[x + 1].x, uv[y + 1].y});
  low = outerLow;
  high = outerHigh;
}

Vec4 NoviceGuideFilter::GetAdjustedBorders(Vec4 border, const host::Rect& adjustedRect) const {
  Vec2 room(adjustedRect.width, adjustedRect.height), own = ValidRect ? ValidRect->Size() : Vec2(0);
  for (int axis : {0, 1}) {
    // The borders scale with the rectangle's size relative to the target's own; a target of size 0
    // keeps scale 1 instead of dividing by it.
    float scale = own[axis] != 0 ? room[axis] / own[axis] : 1, both = (border[axis] + border[axis + 2]) * scale;
    // Borders of 30 and 30 in a room of 40, at scale 1, need 60; the scale becomes 40 / 60 and
    // each end gets 20.
    if (both != 0 && room[axis] < both) scale *= room[axis] / both;
    border[axis] *= scale;
    border[axis + 2] *= scale;
  }
  return border;
}

NoviceGuideFilter::Route NoviceGuideFilter::RouteOf(const Data& data) const {
  if (IgnorePassEvent) return {};
  // Tests where the pointer is now, not where it was pressed, so a click is routed by the place it
  // ends.
  bool inHole = ValidRect && ValidRect->Contains(data.position, data.pressCamera);
  if (!inHole && (!LockUIPrefabName.empty() || IsForceGuide)) return {};
  if (!host::EventSystem::Current()) {
    if (inHole) D::Error("[NoviceGuideFilter] ui:{0} target:{1} EventSystem.current is null", LockUIPrefabName, ValidRect->Name());
    return {};
  }
  std::vector<host::RaycastResult> hits;
  host::EventSystem::RaycastAll(data.position, hits);
  if (hits.empty()) return {};
  if (inHole) return RouteInHole(hits);
  // The comparison serves as an index: 1 if the mask itself is the first hit, else 0. If the mask
  // is the only hit, nothing gets the event.
  size_t beneath = hits[0].gameObject == gameObject();
  return beneath < hits.size() ? Route{hits[beneath].gameObject} : Route{};
}

NoviceGuideFilter::Route NoviceGuideFilter::RouteInHole(const std::vector<host::RaycastResult>& hits) const {
  host::GameObject* target = ValidRect->gameObject();
  auto isTarget = [&](const host::RaycastResult& hit) { return hit.gameObject == target; };
  if (OnlyRaycastTarget && std::ranges::any_of(hits, isTarget)) return {.alone = target};
  // Something lies in front of the mask; the event still goes to the target, not to that object.
  if (hits[0].gameObject != gameObject()) {
    D::Error("[NoviceGuideFilter] ui:{0} target:{1} RaycastAll First is {2} invalid !", LockUIPrefabName, ValidRect->Name(),
             hits[0].gameObject->Name());
    return {target};
  }
  // The second hit is what lies right beneath the mask. If that isn't the target, its handler
  // hears first and the target hears by itself.
  return hits.size() > 1 && !isTarget(hits[1]) ? Route{hits[1].gameObject, target} : Route{target};
}

NoviceGuideFilter::Route NoviceGuideFilter::ClickedBy(const Route& route) {
  // Compares handlers rather than the objects hit: a press on a button's label and a click on its
  // icon both lead to the button, if neither child handles clicks.
  return {host::EventSystem::HandlerOf<IPointerClickHandler>(route.upwards.get()), route.alone};
}
void NoviceGuideFilter::OnPointerClick(Data& data) {
  // No click of a button: a swipe that only ends there, and a press from before the step that allows it.
  const Route route = RouteOf(data), now = ClickedBy(route);
  const auto pressed = _clicks.extract(data.pointerId);
  // Without a recorded press the click is passed on as it is.
  if (!pressed || (pressed.mapped().upwards.Same(now.upwards) && pressed.mapped().alone.Same(now.alone)))
    Pass(route, data, &IPointerClickHandler::OnPointerClick, false);
  OnTouch(data.position.x, data.position.y);
}
void NoviceGuideFilter::OnPointerDown(Data& data) {
  // Worked out once, before any handler runs, as a handler may change the target.
  const Route route = RouteOf(data);
  _clicks[data.pointerId] = ClickedBy(route);
  Pass(route, data, &IPointerDownHandler::OnPointerDown, true);
  // Pass records the press after its handlers ran, so a LetGo from OnDisable during them missed
  // it.
  if (!ActiveAndEnabled()) LetGo();  // the press was all that the step asked for
}
void NoviceGuideFilter::OnPointerUp(Data& data) {
  // Taken out before the handlers run, so one press gets no second release, even if a handler
  // disables the mask.
  auto pressed = _cachePointerPress.extract(data.pointerId);
  if (!pressed) return;
  const auto& [upwards, alone] = pressed.mapped();
  host::EventSystem::Execute(upwards.get(), data, &IPointerUpHandler::OnPointerUp);
  if (!alone.Same(upwards)) host::EventSystem::Execute(alone.get(), data, &IPointerUpHandler::OnPointerUp);
}

void NoviceGuideFilter::OnDisable() {
  Image::OnDisable();
  LetGo();
}
// A mask that is gone hears of no release; what it has pressed would stay so.
void NoviceGuideFilter::LetGo() {
  auto* events = host::EventSystem::Current();
  // Walks a copy, because OnPointerUp removes entries from the map.
  for (const auto& [pointer, pressed] : std::map(_cachePointerPress))
    if (Data* data = events ? events->Pointer(pointer) : nullptr) OnPointerUp(*data);
}

void NoviceGuideFilter::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("validRect", ValidRect);
  f("showMask", _showMask);
  f("ignorePassEvent", IgnorePassEvent);
  f("lockUIPrefabName", LockUIPrefabName);
  f("onlyRaycastTarget", OnlyRaycastTarget);
  f("isForceGuide", IsForceGuide);
}

}  // namespace SlgGame
