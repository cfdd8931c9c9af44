/*
 * Finds the renderer data that the main camera selects by index in the current pipeline asset's
 * list.
 */
#include "render/passes/ScriptableRendererDataExternal.h"

#include "engine/core/D.h"
#include "host/draw/Camera.h"

std::string RenderingDebugTag::DebugTag;

host::RendererData* ScriptableRendererDataExternal::CurCameraScriptableRendererData() {
  host::Camera* camera = host::Camera::Main();
  if (!camera) return nullptr;
  int index = camera->RendererIndex();
  // As size_t a negative index becomes huge, so one test turns away -1 as well as an index past
  // the end.
  if (size_t(index) < ScriptableRendererDatas().size()) return ScriptableRendererDatas()[size_t(index)];
  VlkGame::D::Error("ScriptableRendererDataExternal::ScriptableRendererData m_DefaultRendererIndex转换失败 error:{0}",
                    Format("there is no renderer {0}", index));
  return nullptr;
}
