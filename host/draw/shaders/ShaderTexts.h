#pragma once
// The shader texts that the host brings along. Used by the host's drawing alone.
#include <string_view>

namespace host {

// What stands around the parts of every shader.
extern const char kBothHead[], kVertexHead[], kVertexTail[], kFragmentHead[], kFragmentTail[];

struct ShaderInclude {
  const char* text;
  const char* keyword;  // that it adds to the shader's own, or none
};
// These three give none for an unknown name.
const ShaderInclude* FindShaderInclude(std::string_view name);
const char* BuiltInShader(std::string_view name);
const char* PostShader(std::string_view name);

}  // namespace host
