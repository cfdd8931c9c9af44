#include "worldmap/objects/cities/banner/AllianceFlagModelProcessor.h"

#include "engine/core/D.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

void AllianceFlagModelProcessor::InitFlagRoot(host::GameObject* root) {
  if (!root) return;
  _flagRoot = root->transform();
  for (size_t layer = 0; layer < images_.size(); ++layer) {
    if (images_[layer]) continue;
    images_[layer] = std::make_unique<ObjectRes>();
    images_[layer]->Priority = Velkin::Resources::LoadPriority::Prior;
    images_[layer]->OnResLoaded = {this, [this, layer] { SetTexture(layer); }};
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
  if (!_flagRoot) return;
  const std::string* names[] = {&frameImg, &shapeImg, &patternImg};
  for (size_t layer = 0; layer < images_.size(); ++layer) {
    images_[layer]->Name(*names[layer]);
    // One that is there already tells nobody, and the model may be a new one.
    if (images_[layer]->IsSuccessLoaded()) SetTexture(layer);
    else if (!names[layer]->empty()) images_[layer]->Load<host::Texture>();
  }
  SetColor(color);
}

void AllianceFlagModelProcessor::SetColor(const host::Color& color) {
  static const host::PropertyId AlncFlagBannerColorId("_BannerColor");
  for (host::Renderer* renderer : _flagRendererList)
    if (host::Material* material = renderer ? renderer->Material() : nullptr) material->SetColor(AlncFlagBannerColorId, color);
}

void AllianceFlagModelProcessor::SetTexture(size_t layer) {
  static const host::PropertyId kTextureIds[] = {"_FrameTex", "_ShapeTex", "_PatternTex"};
  auto* texture = dynamic_cast<host::Texture*>(images_[layer]->Object());
  if (!_flagRoot || !texture) return;
  for (host::Renderer* renderer : _flagRendererList)
    if (host::Material* material = renderer ? renderer->Material() : nullptr) material->SetTexture(kTextureIds[layer], texture);
}

void AllianceFlagModelProcessor::Dispose() {
  DataInvalid = true;
  images_ = {};
  _flagRoot = nullptr;
  _flagRendererList.clear();
}

}  // namespace SlgGame
