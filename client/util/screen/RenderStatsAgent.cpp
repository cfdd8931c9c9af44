/*
 * Collects figures about meshes, drawing, the screen and memory, and writes them as one text with
 * colour tags. The text is put together from the four getters, which fill their out parameters
 * first, and from settings read on the spot. Nothing is kept between calls: the meshes are counted
 * anew in a walk through the loaded scenes, which costs more the more objects there are, while the
 * drawing figures are just copied from the counters of the last picture.
 */
#include "util/screen/RenderStatsAgent.h"

#include <thread>

#include "host/animation/SkinnedMeshRenderer.h"
#include "host/base/Format.h"
#include "host/device/MemoryUse.h"
#include "host/device/Screen.h"
#include "host/draw/DrawStats.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/entities/Jobs.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using host::Format;

namespace Utils {

// Counts by object, not by mesh: a mesh that two objects share adds its triangles twice.
void RenderStatsAgent::GetMeshStats(int64_t& triangles, int64_t& vertices, int& visibleSkinMeshCount, int& visibleAnimations) {
  triangles = vertices = visibleSkinMeshCount = 0;
  auto count = [&](const host::Mesh* mesh) {
    // A mesh that can't be read adds no triangles or vertices, but its skinned renderer is still
    // counted below.
    if (!mesh || !mesh->IsReadable()) return;
    // Three indices a triangle: 27 indices are 9 triangles.
    triangles += mesh->IndexCount() / 3;
    vertices += mesh->VertexCount();
  };
  for (host::Scene* scene : host::Scene::All()) {
    for (host::Transform* root : scene->Roots()) {
      // The search takes in the root itself, so a mesh on an object without children counts too.
      for (auto* filter : root->gameObject()->GetComponentsInChildren<host::MeshFilter>()) count(filter->SharedMesh());
      for (auto* skin : root->gameObject()->GetComponentsInChildren<host::SkinnedMeshRenderer>()) {
        count(skin->SharedMesh());
        ++visibleSkinMeshCount;
      }
    }
  }
  // Animations aren't counted on their own; the figure follows the skinned renderers.
  visibleAnimations = visibleSkinMeshCount;
}

void RenderStatsAgent::GetDrawStats(int& batches, int& savedByBatching, int& setPassCalls, int& shadowCasters) {
  const host::DrawStats& last = host::DrawStats::LastPicture();
  batches = last.draws;
  savedByBatching = last.savedByBatching;
  setPassCalls = last.materialChanges;
  shadowCasters = last.shadowCasters;
}

void RenderStatsAgent::GetScreenStats(int& width, int& height, int& memory) {
  width = host::Screen::Width();
  height = host::Screen::Height();
  // Four for each pixel: 1920 x 1080 gives 8,294,400, shown as "8.3M".
  memory = width * height * 4;
}

void RenderStatsAgent::GetMemStats(int64_t& total, int64_t& managedHeap) {
  // Taken once, so that both figures belong to the same moment.
  auto memory = host::MemoryUse::Now();
  total = memory.heapUsed;
  managedHeap = memory.heapSize;
}

// Steps of 1000, not 1024, also for bytes. The unit is chosen before rounding, so 999,999 becomes
// "1000.0K", and there is none above M: three billion are "3000.0M". Negative numbers stay written
// out.
std::string RenderStatsAgent::FormatNumber(int64_t n) {
  if (n < 1000) return host::ToText(n);
  return n < 1'000'000 ? Format("{0:F1}K", double(n) * 0.001) : Format("{0:F1}M", double(n) * 0.000001);
}

std::string RenderStatsAgent::GetStats() {
  int64_t triangles, vertices, total, managed;
  int skinned, animations, batches, saved, passes, casters, width, height, memory;
  // The locals above have no values until these four calls have filled them, so the calls must
  // come before any formatting.
  GetMeshStats(triangles, vertices, skinned, animations);
  GetDrawStats(batches, saved, passes, casters);
  GetScreenStats(width, height, memory);
  GetMemStats(total, managed);
  float refresh = host::Screen::RefreshRate();
  int target = host::Loop::TargetFrameRate();
  const host::RenderQuality& quality = host::RenderQuality::Current();
  using host::entities::Jobs;  // its counts include the main thread

  // The colour goes by the exact count, not by the text: 499,999 is green and 500,000 red, though
  // both read "500.0K".
  std::string text =
      Format("<color=#{0}>面数: {1}</color>(建议值<0.5M)", triangles < 500'000 ? "00FF00" : "FF0000", FormatNumber(triangles));
  text += Format(" 顶点数:{0}\n可见skinMesh:{1} 可见Animation:{2}\n", FormatNumber(vertices), skinned, animations);
  text += Format("<color=#00FF00>批渲: {0}</color>(建议值<400)<color=#00FF00>SetPass: {1}</color>(建议值<300)", batches, passes);
  text += Format(" SaveByBatching:{0} shadowCasters:{1}\n", saved, casters);
  // The standard library may answer 0 here when it can't tell the number of processors.
  text += Format("JobCompilerEnabled: {0}, ProcessorCount: {1}\n", false, std::thread::hardware_concurrency());
  // One less each time, for the main thread is no worker: 4 threads are shown as 3.
  text += Format("JobWorkerMaximumCount: {0}, JobWorkerCount: {1}\n", Jobs::kMaxThreads - 1, Jobs::ThreadCount() - 1);
  text += Format("屏幕: {0}x{1} {2}dpi {3}\n", width, height, host::Screen::Dpi(), FormatNumber(memory));
  text += Format("内存: 共使用{0} mono堆内存占用{1}\n", FormatNumber(total), FormatNumber(managed));
  text += Format("渲染RT缩放: {0}, 目标刷新率: {1}\n", host::PipelineAsset::Current().renderScale, target);
  text += Format("垂直同步次数: {0}, 帧间隔: {1}\n", quality.vSyncCount, quality.renderFrameInterval);
  text += Format("当前分辨率: {0}x{1} {2}hz, 有效刷新率: {3}\n", width, height, refresh, quality.EffectiveRenderFrameRate());
  return text;
}

}  // namespace Utils
