/*
 * Holds a shader with the values, queue and tags laid over it. The constructor and Clone both go
 * through the Shader setter, which fills in defaults for what the material lacks.
 */
#include "host/draw/Material.h"

namespace host {

REGISTER(Material);

Material::Material(host::Shader* shader) {
  static uint32_t last = 0;
  number_ = ++last;
  Shader(shader ? shader : host::Shader::Find("unlit"));
  if (shader_) Name(shader_->Name());
}

Material* Material::Clone() const {
  auto* copy = new Material(Shader());
  // Only the base parts are assigned, so the copy keeps its own number and has no owner.
  static_cast<PropertyBlock&>(*copy) = *this;
  static_cast<Keywords&>(*copy) = *this;
  copy->Name(Name());
  copy->queue_ = queue_;
  copy->tags_ = tags_;
  return copy;
}

void Material::Shader(host::Shader* shader) {
  shader_ = shader;
  if (shader) AddMissing(shader->Defaults());
}

// Without a shader a negative queue is returned as it is.
int Material::RenderQueue() const { return queue_ >= 0 || !shader_ ? queue_ : shader_->RenderQueue(); }

const std::string& Material::GetTag(std::string_view tag) const {
  static const std::string none;
  auto found = tags_.find(tag);
  return found == tags_.end() ? none : found->second;
}
void Material::SetOverrideTag(std::string_view tag, std::string_view value) {
  auto found = tags_.find(tag);
  if (value.empty()) {
    if (found != tags_.end()) tags_.erase(found);
  } else if (found != tags_.end()) {
    found->second = value;
  } else {
    tags_.emplace(tag, value);
  }
}

}  // namespace host
