#pragma once
#include <vector>

#include "ecs/assets/Records.h"
#include "host/objects/DataAsset.h"

namespace ECS {

// A part of an asset that gives an entity components.
class IConvertToComponent {
 public:
  virtual void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) = 0;
  virtual bool Valid() const = 0;

 protected:
  ~IConvertToComponent() = default;
};

// An asset that is converted onto entities: Init once, Convert for each entity, Destroy. Where several share it, they
// Hold and Drop it instead, and it is destroyed with the last.
class EntityData : public host::DataAsset {
  DESCRIBE(EntityData, host::DataAsset)

 public:
  void Init();
  void Destroy();
  void Hold();
  void Drop();
  void Convert(EntityManager& entityManager, Entity entity, EntityAssetParam param);

  // Converting it asks for further assets.
  virtual bool HasPendingAsset() const { return false; }
  bool Strict() const override { return true; }

 protected:
  virtual void CollectComponents(std::vector<IConvertToComponent*>& list) = 0;
  virtual void OnCreate() {}
  virtual void OnFree() {}
  // Before the parts.
  virtual void OnConvert(EntityManager& entityManager, Entity entity, EntityAssetParam param) {}
  void OnDestroyed() override { Destroy(); }

 private:
  std::vector<IConvertToComponent*> mComponentList;
  bool mHasInit = false;
  int holders_ = 0;
};

// Effects and meshes that ride on an entity, which must have a ChildEntity buffer.
struct EntityAttachmentData : IConvertToComponent {
  struct Attachment {
    ResDesc ResName;
    std::string BindPointName;
    Vec3 LocalPosition{0};
    void Fields(host::FieldList& f);
  };

  bool Valid() const override { return !Attachments.empty(); }
  void AddComponentData(EntityManager& dstManager, Entity target, EntityAssetParam param) override;
  void Fields(host::FieldList& f);

  std::vector<Attachment> Attachments;
};

}  // namespace ECS
