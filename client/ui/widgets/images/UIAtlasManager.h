#pragma once
// Some atlases keep their alpha apart, in one channel of a texture that bears the atlas's name. Images from them need a
// material that reads it there, and wait for it until that texture has come.
#include <array>
#include <map>
#include <unordered_map>

#include "host/canvas/Image.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"
#include "ui/widgets/loading/LazyLoadInfo.h"

namespace SlgGame {

// The hot-update half fills the tables, by the names of textures.
struct UIAtlasInfo {
  enum class AlphaChannel : int32_t { Channel_R, Channel_G, Channel_B, Channel_R_Gray, Channel_G_Gray, Channel_B_Gray };

  static std::unordered_map<std::string, std::string> textureMap;  // their atlases
  static std::unordered_map<std::string, AlphaChannel> textureChannelMap;
  static void OnInit() {}
};

}  // namespace SlgGame

class UIAtlasManager {
 public:
  using AlphaChannel = SlgGame::UIAtlasInfo::AlphaChannel;

  struct ImageItem {
    Ref<host::Image> image;
    AlphaChannel channel = AlphaChannel::Channel_R;
  };

  class AtlasItem : public host::Tracked {
   public:
    explicit AtlasItem(const std::string& atlasName);  // asks for its texture
    AtlasItem(const AtlasItem&) = delete;
    ~AtlasItem();

    Ref<host::Texture> Alphatexture;
    int32_t refCount = 0;  // how often it has given a material

    void AddWaiteList(const ImageItem& item);
    void Forget(const host::Image* image);  // it waits no more
    void SetMaterial(host::Image* image, AlphaChannel channel);
    void LoadEnd(const std::string& name, host::Object* asset);
    void ClearMaterialRef();

    // None, with an error in the log, where the shader is missing.
    host::Material* AlphaMaterialR() { return MaterialOf(AlphaChannel::Channel_R); }
    host::Material* AlphaMaterialG() { return MaterialOf(AlphaChannel::Channel_G); }
    host::Material* AlphaMaterialB() { return MaterialOf(AlphaChannel::Channel_B); }
    host::Material* AlphaMaterialRGray() { return MaterialOf(AlphaChannel::Channel_R_Gray); }
    host::Material* AlphaMaterialGGray() { return MaterialOf(AlphaChannel::Channel_G_Gray); }
    host::Material* AlphaMaterialBGray() { return MaterialOf(AlphaChannel::Channel_B_Gray); }

   private:
    void Ask();
    host::Material* MaterialOf(AlphaChannel channel);

    VkGUI::LazyLoadInfo<host::Texture> request_;
    std::array<Ref<host::Material>, 6> materials_;
    std::vector<ImageItem> waitToSetList_;
  };

  static UIAtlasManager& GetInstance();

  // False for a texture that has its own alpha.
  bool SetAtlasMaterial(host::Image* image, const std::string& textureName, bool isGray);
  void PreLoadAlphaTexture(const std::string& textureName) { AtlasOf(textureName); }
  void OnEnterScene() { atlasDic_.clear(); }  // with their materials

 private:
  AtlasItem* AtlasOf(const std::string& textureName);
  std::map<std::string, AtlasItem> atlasDic_;
};
