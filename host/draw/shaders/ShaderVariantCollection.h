#pragma once
#include <string>
#include <vector>

#include "host/draw/Shader.h"
#include "host/objects/DataAsset.h"

namespace host {

// Variants to compile ahead of their first drawing. Keywords may also be the host's own (see ShaderVariant.h).
//
//   { "ShaderVariantCollection": { "variants": [{ "shader": "Lit", "keywords": ["_FOG_LINEAR", "_SUN_SHADOWS"] }] } }
class ShaderVariantCollection : public DataAsset {
  DESCRIBE(ShaderVariantCollection, DataAsset)

 public:
  struct Variant {
    std::string shader;  // a built-in or loaded one by its name, or
    Ref<Shader> file;
    std::vector<std::string> keywords;
    void Fields(FieldList& f) {
      f("shader", shader);
      f("file", file);
      f("keywords", keywords);
    }
  };
  std::vector<Variant> variants;

  // Compiles them now; nothing without a graphics processor.
  void WarmUp();
  void Fields(FieldList& f) override { f("variants", variants); }
};

}  // namespace host
