/*
 * Holds the slots for adding and removing cameras, overlay and base apart, and for hearing that
 * the main or the map camera changed.
 */
#include "facade/Cam.h"

namespace SlgGame::Facade {

Func<host::Camera*> Cam::GetMainCamera;
Action<host::Camera*> Cam::AddOverlayCamera, Cam::RemoveOverlayCamera, Cam::AddBaseCamera, Cam::RemoveBaseCamera;
Action<> Cam::RevertoToDefaultCamera;
Action<host::Camera*> Cam::ChangeCameraState;
Action<host::Camera*> Cam::OnMainCameraChanged, Cam::OnBigSceneCameraChanged;

}  // namespace SlgGame::Facade
