#pragma once
#include <ranges>
#include <string>

#include "host/draw/pipeline/PipelineAsset.h"

// The way to the pipeline's renderers and their features.
struct ScriptableRendererDataExternal {
  static host::PipelineAsset* PipelineAsset() { return &host::PipelineAsset::Current(); }
  static const std::vector<Ref<host::RendererData>>& ScriptableRendererDatas() { return PipelineAsset()->rendererDataList; }
  // The default one, which holds the game's features. There always is one.
  static host::RendererData* ScriptableRendererData() { return &PipelineAsset()->RendererAt(); }
  // None, with an error, where the main camera names none of the list.
  static host::RendererData* CurCameraScriptableRendererData();

  // Each walk over it sees the list as it is then.
  template <class T>
  static auto GetScriptableRendererFeatures(host::RendererData& srd) {
    return srd.rendererFeatures | std::views::transform([](host::RenderFeature* feature) { return dynamic_cast<T*>(feature); }) |
           std::views::filter([](T* feature) { return feature != nullptr; });
  }
};

// For a debugger: what a pass did last.
struct RenderingDebugTag {
  static std::string DebugTag;
};
