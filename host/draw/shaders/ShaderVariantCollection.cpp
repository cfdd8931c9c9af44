/*
 * Compiles the listed shader variants before they are first drawn, by asking each shader for the
 * variant with its keywords and features.
 */
#include "host/draw/shaders/ShaderVariantCollection.h"

#include <algorithm>

#include "host/base/Log.h"
#include "host/draw/ShaderVariant.h"

namespace host {

REGISTER(ShaderVariantCollection);

void ShaderVariantCollection::WarmUp() {
  Gpu* gpu = Gpu::Current();
  if (!gpu) return;
  for (const Variant& variant : variants) {
    // A file given directly wins over the name.
    Shader* shader = variant.file ? variant.file.get() : Shader::Find(variant.shader);
    if (!shader) {
      Console::Write(LogType::Error, Name() + ": there is no shader \"" + variant.shader + "\"");
      continue;
    }
    Keywords keywords;
    uint32_t features = 0;
    // The host's own names become bits by their place in kShaderFeatureNames, the third being 1 <<
    // 2; the rest stay keywords.
    for (const std::string& keyword : variant.keywords) {
      auto feature = std::ranges::find(kShaderFeatureNames, keyword);
      if (feature == std::end(kShaderFeatureNames)) keywords.EnableKeyword(keyword);
      else features |= 1u << (feature - kShaderFeatureNames);
    }
    shader->Variant(*gpu, keywords, features);
  }
}

}  // namespace host
