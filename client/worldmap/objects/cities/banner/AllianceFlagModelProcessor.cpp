/*
 * Puts a banner of three textures and a colour on every flag below a model's root. SetAllianceFlag
 * stores the colour and starts the loads; PutOn runs after it and again as pictures arrive, and
 * acts only when none is still awaited. The root, its renderers and wears_ belong to one model and
 * are dropped together by LeaveModel, while the image handles are kept from model to model until
 * Dispose.
 */
#include "worldmap/objects/cities/banner/AllianceFlagModelProcessor.h"

#include "engine/core/D.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

void AllianceFlagModelProcessor::InitFlagRoot(host::GameObject* root) {
  if (!root) return;
  // Another model means the old one is let go first, with its flags shown again. The same root
  // keeps wears_, so its flags are not hidden while a new banner loads.
  if (_flagRoot != root->transform()) LeaveModel();
  _flagRoot = root->transform();
  for (auto& image : images_) {
    if (image) continue;
    image = std::make_unique<ObjectRes>();
    image->Priority = Velkin::Resources::LoadPriority::Prior;
    image->OnResLoaded = {this, &AllianceFlagModelProcessor::PutOn};
  }
  CollectRenderers();
}

void AllianceFlagModelProcessor::CollectRenderers() {
  _flagRendererList.clear();
  for (host::Transform* child : _flagRoot->Children()) {
    if (auto* renderer = child->gameObject()->GetComponent<host::Renderer>()) _flagRendererList.emplace_back(renderer);
    else
      VlkGame::D::Error("MapAllianceFlagContentResProxy::SetAllianceFlag 旗帜：" + child->gameObject()->Name() +
                        "中找不到 Renderer ，请检查");
  }
}

void AllianceFlagModelProcessor::SetAllianceFlag(const std::string& frameImg, const std::string& shapeImg,
                                                 const std::string& patternImg, const host::Color& color) {
  // A root also means that the three handles exist, since InitFlagRoot makes them and Dispose
  // drops both. That is why they are used below without a test.
  if (!_flagRoot) return;
  color_ = color;
  // All names are set before the first Load, so a PutOn called back during the loads checks the
  // new banner's names and not a mix of two.
  images_[0]->Name(frameImg);
  images_[1]->Name(shapeImg);
  images_[2]->Name(patternImg);
  // One from the pool still wears another alliance's.
  if (!wears_) _flagRoot->gameObject()->SetActive(false);
  for (auto& image : images_) image->Load<host::Texture>();
  // Needed for banners with nothing to wait for, such as three empty names. Otherwise it returns
  // early and a later callback finishes the work.
  PutOn();
}

void AllianceFlagModelProcessor::PutOn() {
  static const host::PropertyId kTextures[] = {"_FrameTex", "_ShapeTex", "_PatternTex"}, kColor("_BannerColor");
  // An empty name is not waited for, or the flags would stay hidden for good.
  auto comes = [](const auto& image) { return !image->Name().empty() && !image->IsLoadComplete(); };
  if (!_flagRoot || std::ranges::any_of(images_, comes)) return;
  for (host::Renderer* renderer : _flagRendererList) {
    host::Material* material = renderer ? renderer->Material() : nullptr;
    if (!material) continue;
    material->SetColor(kColor, color_);
    // A layer that ended without a texture is passed over, and the material keeps what it had
    // there.
    for (size_t layer = 0; layer < images_.size(); ++layer)
      if (auto* texture = dynamic_cast<host::Texture*>(images_[layer]->Object())) material->SetTexture(kTextures[layer], texture);
  }
  _flagRoot->gameObject()->SetActive(wears_ = true);
}

void AllianceFlagModelProcessor::Dispose() {
  DataInvalid = true;
  images_ = {};
  LeaveModel();
}

void AllianceFlagModelProcessor::LeaveModel() {
  // SetAllianceFlag may have hidden the flags while loading. A model given back in that state
  // would otherwise stay without them.
  if (_flagRoot) _flagRoot->gameObject()->SetActive(true);
  _flagRoot = nullptr;
  wears_ = false;
  _flagRendererList.clear();
}

}  // namespace SlgGame
