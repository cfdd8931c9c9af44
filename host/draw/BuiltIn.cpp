#include "host/draw/BuiltIn.h"

#include <map>
#include <string>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {

namespace {
// Reachable to the very end: programs that never open a window leak nothing.
std::vector<Ref<Object>>& things = *new std::vector<Ref<Object>>;
}  // namespace

void EndWithWindow(Object* thing) {
  if (things.size() == things.capacity()) std::erase_if(things, [](const auto& old) { return !old; });
  things.emplace_back(thing);
}
void EndBuiltIns() {
  for (const auto& thing : things) DestroyNow(thing);
  things.clear();
}

Texture* WhiteTexture(bool cube) {
  static Ref<Texture> textures[2];
  static int ages[2];
  Ref<Texture>& texture = textures[cube];
  // Its pixel stayed with the graphics processor that had it.
  if (std::exchange(ages[cube], Gpu::Age()) != Gpu::Age() || !texture) {
    texture = new Texture(1, 1, TextureFormat::Rgba8, false, cube);
    texture->Name("white");
    EndWithWindow(texture);
    for (int face = 0; face < (cube ? 6 : 1); ++face) texture->SetPixels(0, 0, 1, 1, std::array{Color32()}, face);
  }
  return texture;
}

Material* BuiltInMaterial(const char* shader) {
  static std::map<std::string_view, Ref<Material>> all;
  Ref<Material>& material = all[shader];
  if (!material) {
    material = new Material(Shader::Find(shader));
    material->Name(shader);
    EndWithWindow(material);
  }
  return material;
}

}  // namespace host
