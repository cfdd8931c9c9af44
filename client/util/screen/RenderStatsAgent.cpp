#include "util/screen/RenderStatsAgent.h"

#include <malloc.h>

#include <thread>

#include "host/base/Format.h"
#include "host/device/Screen.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "util/threads/TaskManager.h"

using host::Format;

namespace Utils {

void RenderStatsAgent::GetMeshStats(int64_t& triangles, int64_t& vertices, int& visibleSkinMeshCount, int& visibleAnimations) {
  triangles = vertices = visibleSkinMeshCount = visibleAnimations = 0;
  for (host::Scene* scene : host::Scene::All()) {
    for (host::Transform* root : scene->Roots()) {
      for (auto* filter : root->gameObject()->GetComponentsInChildren<host::MeshFilter>()) {
        const host::Mesh* mesh = filter->SharedMesh();
        if (!mesh || !mesh->IsReadable()) continue;
        triangles += mesh->IndexCount() / 3;
        vertices += mesh->VertexCount();
      }
    }
  }
}

void RenderStatsAgent::GetDrawStats(int& batches, int& savedByBatching, int& setPassCalls, int& shadowCasters) {
  batches = savedByBatching = setPassCalls = shadowCasters = -1;
}

void RenderStatsAgent::GetScreenStats(int& width, int& height, int& memory) {
  width = host::Screen::Width(), height = host::Screen::Height();
  memory = width * height * 4;
}

void RenderStatsAgent::GetMemStats(int64_t& total, int64_t& managedHeap) {
  auto heap = mallinfo2();
  total = int64_t(heap.uordblks + heap.hblkhd);
  managedHeap = 0;
}

std::string RenderStatsAgent::FormatNumber(int64_t n) {
  if (n < 1000) return host::ToText(n);
  return n < 1'000'000 ? Format("{0:F1}K", double(n) * 0.001) : Format("{0:F1}M", double(n) * 0.000001);
}

std::string RenderStatsAgent::GetStats() {
  int64_t triangles, vertices, total, managed;
  int skinned, animations, batches, saved, passes, casters, width, height, memory;
  GetMeshStats(triangles, vertices, skinned, animations);
  GetDrawStats(batches, saved, passes, casters);
  GetScreenStats(width, height, memory);
  GetMemStats(total, managed);
  int workers = TaskManager::Inited ? TaskManager::MaxThreads : 0;
  float refresh = host::Screen::RefreshRate();
  int target = host::Loop::TargetFrameRate();
  // Each frame is shown, with the next refresh of the screen, and cameras draw in full size.
  constexpr int vSyncCount = 1, frameInterval = 1, renderScale = 1;

  std::string text =
      Format("<color=#{0}>面数: {1}</color>(建议值<0.5M)", triangles < 500'000 ? "00FF00" : "FF0000", FormatNumber(triangles));
  text += Format(" 顶点数:{0}\n可见skinMesh:{1} 可见Animation:{2}\n", FormatNumber(vertices), skinned, animations);
  text += Format("<color=#00FF00>批渲: {0}</color>(建议值<400)<color=#00FF00>SetPass: {1}</color>(建议值<300)", batches, passes);
  text += Format(" SaveByBatching:{0} shadowCasters:{1}\n", saved, casters);
  text += Format("JobCompilerEnabled: {0}, ProcessorCount: {1}\n", false, std::thread::hardware_concurrency());
  text += Format("JobWorkerMaximumCount: {0}, JobWorkerCount: {1}\n", TaskManager::MaxThreads, workers);
  text += Format("屏幕: {0}x{1} {2}dpi {3}\n", width, height, host::Screen::Dpi(), FormatNumber(memory));
  text += Format("内存: 共使用{0} mono堆内存占用{1}\n", FormatNumber(total), FormatNumber(managed));
  text += Format("渲染RT缩放: {0}, 目标刷新率: {1}\n", renderScale, target);
  text += Format("垂直同步次数: {0}, 帧间隔: {1}\n", vSyncCount, frameInterval);
  text += Format("当前分辨率: {0}x{1} {2}hz, 有效刷新率: {3}\n", width, height, refresh, target > 0 ? float(target) : refresh);
  return text;
}

}  // namespace Utils
