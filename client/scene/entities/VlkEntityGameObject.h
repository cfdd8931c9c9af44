#pragma once
#include <unordered_map>

#include "host/draw/Material.h"
#include "host/draw/Renderer.h"
#include "resources/GameObjectResource.h"
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

template <class Value>
using ByRenderer = std::unordered_map<Ref<host::Renderer>, Value, host::RefHash, host::RefSame>;

// Gives an entity its scene object, from the template of the entity's name. What is asked of it before the object has come is
// done when it comes; the object goes back with the layers and materials that it came with.
class VlkEntityGameObject : public Scenes::IRendererProvider {
  DESCRIBE(VlkEntityGameObject, IRendererProvider)

 public:
  using MaterialList = std::vector<Ref<host::Material>>;

  // Stays where it was when the object goes.
  class GameObjectBindingPoint : public Scenes::IBindingPoint {
   public:
    explicit GameObjectBindingPoint(host::Transform* transform) : Transform(transform) {}
    Vec3 Position() const override { return Transform ? Transform->Position() : lastPosition_; }
    Quat Rotation() const override { return Transform ? Transform->Rotation() : lastRotation_; }
    // For entities that are carried along each frame. Those with a scene object hang below the transform instead.
    void OnAttachEntity(IEntity* entity) override;
    void OnDetachEntity(IEntity* entity) override;
    bool NeedUpdate() const { return !attachedEntites.empty(); }

    Ref<host::Transform> Transform;

   private:
    friend class VlkEntityGameObject;
    void Release();

    std::vector<Ref<IEntity>> attachedEntites;
    Vec3 lastPosition_{0};
    Quat lastRotation_ = host::kNoRotation;
  };

  // None before the load, and after one that failed.
  host::GameObject* GameObject() const { return go.GameObject(); }
  // The same of any entity.
  static host::GameObject* Of(const IEntity* entity);
  bool IsLoaded() const override { return GameObject() != nullptr; }
  // Depth first, the inactive ones too, as they were found at the load.
  const std::vector<Ref<host::Renderer>>& Renderers() const { return renderers; }
  // Destroyed at the end, instead of being kept as a spare one.
  void SetDestoryOnRelease(bool destroy) { go.DestoryOnRelease = destroy; }

  Vec3 GetPos() const { return IsLoaded() ? go.Transform()->Position() : mPos; }
  void SetPos(const Vec3& position);
  Vec3 GetLocalPos() const { return IsLoaded() ? go.Transform()->LocalPosition() : mLocalPos; }
  void SetLocalPos(const Vec3& position);  // before the load: only counts on a bind point
  Quat GetRotation() const { return IsLoaded() ? go.Transform()->Rotation() : mRotation; }
  void SetRotation(const Quat& rotation);
  Quat GetLocalRotation() const { return IsLoaded() ? go.Transform()->LocalRotation() : mLocalRotation; }
  void SetLocalRotation(const Quat& rotation);
  Vec3 GetScale() const { return IsLoaded() ? go.Transform()->LocalScale() : mScale; }
  void SetScale(const Vec3& scale);
  void SetVisible(bool visible);

  Vec3 Position() const override { return GetPos(); }
  void Position(const Vec3& position) override { SetPos(position); }
  Vec3 LocalPosition() const override { return GetLocalPos(); }
  void LocalPosition(const Vec3& position) override { SetLocalPos(position); }
  Quat Rotation() const override { return GetRotation(); }
  void Rotation(const Quat& rotation) override { SetRotation(rotation); }
  Quat LocalRotation() const override { return GetLocalRotation(); }
  void LocalRotation(const Quat& rotation) override { SetLocalRotation(rotation); }
  Vec3 Scale() const override { return GetScale(); }
  void Scale(const Vec3& scale) override { SetScale(scale); }
  bool Visible() const override { return IsLoaded() ? GameObject()->ActiveSelf() : mVisible; }
  void Visible(bool visible) override { SetVisible(visible); }
  bool RenderVisible() const override { return renderVisible; }
  void RenderVisible(bool visible) override;

  // Set before the load it is that of the whole tree, afterwards that of the renderers.
  int Layer() const override { return layer; }
  void Layer(int value) override;
  int InitLayer() const override { return initLayer; }
  void InitLayer(int value) override {
    initLayer = value;
    isSetInitLayer = true;
  }
  void ResetLayer() override;

  // None before the load.
  Scenes::BindingPointPtr GetBindingPoint(const std::string& name) override;
  void AttachTo(Scenes::BindingPointPtr bindPoint) override;
  void Detach() override;

  // The entity's own copies of the materials of each mesh and skin, made when first asked for. Change them, then call
  // UpdateRendererMaterials. Whatever stands in these lists is destroyed with the entity.
  ByRenderer<MaterialList>& RendererMaterials();
  void InitializeSharedMaterials();
  void UpdateRendererMaterials();
  // Only a list of another length replaces the copies.
  void UpdateRendererMaterials(host::Renderer* renderer, const MaterialList& newMaterials);
  void ClearRendererMaterials();

  bool HasFrameLimit = false;

  void Start() override;
  void OnDestroy() override;
  void Update() override;
  void OnLoad() override;
  void OnLoadRes() override;

 private:
  void InitializeLayer();

  Resources::GameObjectResource go;
  Vec3 mPos{0}, mLocalPos{0}, mScale{1};
  Quat mLocalRotation = host::kNoRotation, mRotation = host::kNoRotation;
  bool mVisible = true, renderVisible = true, isLayerSet = false, isSetInitLayer = false;
  int layer = 0, resLayer = 0, initLayer = 0;
  std::vector<Ref<host::Renderer>> renderers;
  std::vector<int> mOriLayers;  // of the renderers
  std::vector<std::pair<std::string, std::shared_ptr<GameObjectBindingPoint>>> cachedBindPoints;
  std::optional<ByRenderer<MaterialList>> mInstanceMatDic;
  ByRenderer<MaterialList> mOriMatDic;
  Scenes::BindingPointPtr parentBP;
};

// Whether its materials get copies, and effects.
bool IsMeshOrSkin(const host::Renderer* renderer);
// Of the object and all below it.
void ClearTrails(host::GameObject* object);

// A spare object would draw a trail from where it was last.
class TrailRendererFix : public VlkEntityComponent {
  DESCRIBE(TrailRendererFix, VlkEntityComponent)

 public:
  void OnPostLoad() override { ClearTrails(VlkEntityGameObject::Of(Entity())); }
};

}  // namespace Velkin::Entities
