/*
 * Shakes the camera from a timeline and limits free-look rigs to dragging. The mixer lends each
 * active clip's definition to the director's impulse source and puts the source's own back on
 * stop; the component swaps the axis reader of the free-look rigs while it is enabled.
 */
#include "audio/timeline/tracks/CameraControlTrack.h"

#include "host/objects/GameObject.h"
#include "host/rig/RigFreeLook.h"
#include "host/window/Input.h"

using host::Input;

namespace TimelineExt {

REGISTER(CameraControlClip);
REGISTER(CameraControlTrack);
REGISTER(CameraRigFreeLookWithMouseDown);

void CameraControlMixerBehaviour::OnGraphStart() {
  _impusleSrc = m_Director->gameObject()->GetOrAddComponent<host::ImpulseSource>();
  _define = _impusleSrc->definition;
}

void CameraControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  // shownTime_ starts at -1, so a first frame at 0 still shakes.
  if (std::exchange(shownTime_, Now()) == Now()) return;  // nothing shakes for as long as a dialogue holds the timeline
  ForClips([&](int i, CameraControlBehaviour& clip) {
    if (!IsActive(i) || !_impusleSrc) return;
    _impusleSrc->definition = clip.define;
    _impusleSrc->GenerateImpulse();
  });
}

void CameraControlMixerBehaviour::OnGraphStop() {
  if (_impusleSrc) _impusleSrc->definition = _define;
}

float CameraRigFreeLookWithMouseDown::GetInputAxis(std::string_view axisName) const {
  if (axisName != "Mouse X" && axisName != "Mouse Y") return Input::GetAxis(axisName);
  // The comparison serves as the index: 0 is x, 1 is y.
  if (Input::TouchCount() > 0) return Input::GetTouch(0).deltaPosition[axisName == "Mouse Y"];
  return Input::MouseButton(0) ? Input::GetAxis(axisName) : 0;
}

void CameraRigFreeLookWithMouseDown::OnEnable() {
  host::RigFreeLook::GetInputAxis = {this, &CameraRigFreeLookWithMouseDown::GetInputAxis};
}
void CameraRigFreeLookWithMouseDown::OnDisable() { host::RigFreeLook::GetInputAxis = &Input::GetAxis; }

}  // namespace TimelineExt
