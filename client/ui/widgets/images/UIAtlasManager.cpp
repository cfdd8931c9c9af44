/*
 * Gives images a material that reads their alpha from a separate texture. SetAtlasMaterial looks
 * up the atlas and channel of a texture name and hands the image to that atlas's item. The item
 * applies the material at once if its alpha texture is there; otherwise it queues the image, and
 * LoadEnd works through the queue when the texture arrives. Materials are made on first use, one
 * per channel and atlas, and shared by the images.
 */
#include "ui/widgets/images/UIAtlasManager.h"

#include "engine/core/D.h"
#include "host/objects/Loop.h"
#include "resources/ObjectResource.h"

using SlgGame::UIAtlasInfo;
using VlkGame::D;

std::unordered_map<std::string, std::string> UIAtlasInfo::textureMap;
std::unordered_map<std::string, UIAtlasInfo::AlphaChannel> UIAtlasInfo::textureChannelMap;

namespace {

constexpr int GrayOffset = 3;
// By channel. Only red has a grey one.
constexpr const char* Shaders[] = {"UI/Default-R",        "UI/Default-G", "UI/Default-B",
                                   "UI/Default-R (Gray)", "UI/Default-G", "UI/Default-B"};

}  // namespace

UIAtlasManager& UIAtlasManager::GetInstance() {
  static UIAtlasManager* instance = [] {
    // The instance is never deleted, so its atlases are cleared on quitting.
    host::Application::Quitting() += [] { GetInstance().OnEnterScene(); };
    UIAtlasInfo::OnInit();
    return new UIAtlasManager;
  }();
  return *instance;
}

UIAtlasManager::AtlasItem* UIAtlasManager::AtlasOf(const std::string& textureName) {
  auto atlas = UIAtlasInfo::textureMap.find(textureName);
  if (textureName.empty() || atlas == UIAtlasInfo::textureMap.end()) return nullptr;
  // A new item asks for its texture as it is made, and the callback holds the item's address;
  // std::map leaves it in place when others are added.
  return &atlasDic_.try_emplace(atlas->second, atlas->second).first->second;
}

bool UIAtlasManager::SetAtlasMaterial(host::Image* image, const std::string& textureName, bool isGray) {
  for (auto& [name, known] : atlasDic_) known.Forget(image);  // it shows something else by now
  AtlasItem* atlas = AtlasOf(textureName);
  if (!atlas) return false;
  auto listed = UIAtlasInfo::textureChannelMap.find(textureName);
  AlphaChannel channel = listed != UIAtlasInfo::textureChannelMap.end() ? listed->second : AlphaChannel::Channel_R;
  // Green is 1, so grey makes it 4, the fifth shader in the table.
  atlas->AddWaiteList({image, AlphaChannel(int(channel) + (isGray ? GrayOffset : 0))});
  return true;
}

UIAtlasManager::AtlasItem::AtlasItem(const std::string& atlasName) {
  request_.name = atlasName;
  Ask();
}

void UIAtlasManager::AtlasItem::Ask() {
  request_.Release();  // what it holds is of no use any more
  request_.Begin();
  auto arrived = [this](const std::string& name, host::Object* asset) {
    request_.Stop();
    if (asset) request_.End();
    LoadEnd(name, asset);
  };
  request_.Request<host::Object>({this, arrived}, Velkin::Resources::LoadPriorityDef::UIImage);
}

UIAtlasManager::AtlasItem::~AtlasItem() {
  ClearMaterialRef();
  request_.Release();
}

void UIAtlasManager::AtlasItem::AddWaiteList(const ImageItem& item) {
  if (!item.image) return;
  if (Alphatexture) return SetMaterial(item.image, item.channel);
  waitToSetList_.push_back(item);
  if (!request_.loading || request_.dirty) Ask();  // the last load failed
}

void UIAtlasManager::AtlasItem::Forget(const host::Image* image) {
  std::erase_if(waitToSetList_, [&](const ImageItem& item) { return item.image == image; });
}

void UIAtlasManager::AtlasItem::SetMaterial(host::Image* image, AlphaChannel channel) {
  if (image && size_t(channel) < materials_.size()) image->Material(MaterialOf(channel));
  ++refCount;
}

void UIAtlasManager::AtlasItem::LoadEnd(const std::string& name, host::Object* asset) {
  auto* texture = dynamic_cast<host::Texture*>(asset);
  // On failure the images stay queued, for the next time that an image makes the item ask.
  if (!texture || texture->IsCube()) return D::Error("Load Alpha Texture Error " + name);
  Alphatexture = texture;
  // Alphatexture is set by now, so each image gets its material and isn't queued again; one that
  // was destroyed meanwhile is skipped.
  for (const ImageItem& item : std::exchange(waitToSetList_, {})) AddWaiteList(item);
}

void UIAtlasManager::AtlasItem::ClearMaterialRef() {
  for (const auto& material : materials_) host::DestroyNow(material);
}

host::Material* UIAtlasManager::AtlasItem::MaterialOf(AlphaChannel channel) {
  Ref<host::Material>& material = materials_[size_t(channel)];
  if (!material) {
    host::Shader* shader = host::Shader::Find(Shaders[size_t(channel)]);
    if (!shader) return D::Error("[UIAtlasManager] there is no shader {0}", Shaders[size_t(channel)]), nullptr;
    material = new host::Material(shader);
  }
  // Set each time, since the texture may have been loaded anew after the material was made.
  material->SetTexture("_AlphaTex", Alphatexture);
  return material;
}
