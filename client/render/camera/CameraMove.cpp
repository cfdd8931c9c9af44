/*
 * Carries an object to one of a list of stored places with a position tween and a rotation tween
 * that run side by side. PlayCameraMove passes its object and index to CameraMoveControl::Play,
 * which keeps the callback, reads the starting pose in SetParams and starts the tweens in Move.
 * These steps share the one record, moving, so their order matters and a new Play overwrites what
 * the last one stored.
 */
#include "render/camera/CameraMove.h"

#include "ui/widgets/tween/TweenPlace.h"

using host::GameObject;
using host::Vec3;

REGISTER(CameraMove);

namespace {

struct {
  Ref<GameObject> go;
  Ref<CameraMove> cm;
  Ref<VkGUI::TweenPosition> tp;
  Ref<VkGUI::TweenRotation> tr;
  Vec3 startPos{0}, startRot{0};
  Func<void> callBack;
} moving;

template <class Tween>
void Aim(Tween& tween, const Vec3& from, const Vec3& to, float duration, const host::AnimationCurve& curve) {
  tween.from = from;
  tween.to = to;
  tween.duration = duration;
  tween.easeType = VkGUI::EaseType::linear;
  tween.style = Tween::Style::Once;
  tween.animationCurve = curve;
  tween.ClearOnFinish();
}

}  // namespace

void CameraMoveParam::Fields(host::FieldList& f) {
  f("Name", Name);
  f("Reference", Reference);
  f("TargetPos", TargetPos);
  f("PosDuration", PosDuration);
  f("PosCurve", PosCurve);
  f("TargetRot", TargetRot);
  f("RotDuration", RotDuration);
  f("RotCurve", RotCurve);
}

void CameraMove::SetParams() {
  for (CameraMoveParam& param : MoveParams)
    if (param.Reference) {
      param.TargetPos = param.Reference->transform()->Position();
      param.TargetRot = param.Reference->transform()->EulerAngles();
    }
}

void CameraMove::PlayCameraMove() {
  // Indexes count from 1, and 0 means that nothing is to be played.
  if (TargetIndex != 0) CameraMoveControl::Play(gameObject(), TargetIndex, {});
}

void CameraMoveControl::Play(GameObject* go, int index, Func<void> onDone) {
  moving.callBack = std::move(onDone);
  SetParams(go);
  Move(index);
}

void CameraMoveControl::SetParams(GameObject* go) {
  moving.go = go;
  if (!go) return;
  moving.startPos = go->transform()->LocalPosition();
  moving.startRot = go->transform()->EulerAngles();
  for (int axis = 0; axis < 3; ++axis)
    if (moving.startRot[axis] > 180) moving.startRot[axis] -= 360;
  // An object without a CameraMove leaves the one found before in place, and Move then takes its
  // list.
  if (auto* own = go->GetComponent<CameraMove>()) moving.cm = own;
}

// The tweens are added only here: a new one starts by itself, and would carry the camera to the origin.
void CameraMoveControl::Move(int index) {
  // Index 1 is the first entry; with three entries, 4 is refused. A refused move starts no tween,
  // so the callback isn't handed on.
  if (!moving.go || !moving.cm || index < 1 || size_t(index) > moving.cm->MoveParams.size()) return;
  const CameraMoveParam& to = moving.cm->MoveParams[size_t(index - 1)];
  moving.tp = moving.go->GetOrAddComponent<VkGUI::TweenPosition>();
  moving.tr = moving.go->GetOrAddComponent<VkGUI::TweenRotation>();
  Aim(*moving.tp, moving.startPos, to.TargetPos, to.PosDuration, to.PosCurve);
  Aim(*moving.tr, moving.startRot, to.TargetRot, to.RotDuration, to.RotCurve);
  VkGUI::UITweener *longer = moving.tp.get(), *shorter = moving.tr.get();
  // The callback goes to the tween that takes longer, so that it comes once and after both. With 2
  // seconds for the position and 3 for the rotation, the rotation gets it; on a tie, the position
  // does.
  if (to.PosDuration < to.RotDuration) std::swap(longer, shorter);
  if (moving.callBack) longer->SetOnFinished(moving.callBack);
  // Last of all: a move that takes no time ends within these calls.
  shorter->ResetAndPlayForward();
  longer->ResetAndPlayForward();
}

void CameraMoveControl::Stop(GameObject* go) {
  // Null, or an object other than the one in the record, leaves the current move running.
  if (!go || go != moving.go) return;
  if (moving.tp) moving.tp->Stop();
  if (moving.tr) moving.tr->Stop();
  moving.callBack = nullptr;
}
