#pragma once
#include <map>
#include <string>

#include "host/draw/PropertyBlock.h"
#include "host/draw/Shader.h"

namespace host {

// How a surface looks: a shader with its values, keywords and tags. Made with new, ended with Destroy; many renderers
// may share one.
class Material : public Object, public PropertyBlock, public Keywords {
  DESCRIBE(Material, Object)

 public:
  Material() : Material(nullptr) {}
  // With the shader's own values; "unlit" where none is given.
  explicit Material(host::Shader* shader);
  explicit Material(std::string_view shader) : Material(host::Shader::Find(shader)) {}
  // A copy with the same name.
  Material* Clone() const;

  host::Shader* Shader() const { return shader_; }
  void Shader(host::Shader* shader);  // values stay

  // -1 goes back to the shader's own.
  int RenderQueue() const;
  void RenderQueue(int queue) { queue_ = queue; }

  // "" where there is none; setting "" takes it out.
  const std::string& GetTag(std::string_view tag) const;
  void SetOverrideTag(std::string_view tag, std::string_view value);

  // For drawing: materials with other numbers are kept apart when things are sorted.
  uint32_t Number() const { return number_; }

 private:
  friend class Renderer;
  Ref<host::Shader> shader_;
  Ref<Object> owner_;  // the renderer that made this copy for itself
  int queue_ = -1;
  std::map<std::string, std::string, std::less<>> tags_;
  uint32_t number_;
};

}  // namespace host
