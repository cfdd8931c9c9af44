#pragma once
// The names that all of the entity layer uses. Enough for records; systems include world/WorldSystem.h.
#include <memory>

#include "host/base/Math.h"
#include "host/entities/Entity.h"
#include "host/entities/FixedString.h"

namespace host {
class Camera;
class GameObject;
class Material;
class Mesh;
class FieldList;
}  // namespace host

namespace host::entities {
struct Archetype;
template <class T>
class Buffer;
class Chunk;
class CommandBuffer;
class CommandWriter;
class EntityManager;
struct LocalToWorld;
struct NonUniformScale;
struct Parent;
struct Prefab;
struct Disabled;
class Query;
struct QueryDesc;
struct Rotation;
struct Scale;
struct SortKey;
class System;
class SystemGroup;
struct Translation;
class World;
struct Xorshift;
}  // namespace host::entities

namespace ECS {

using host::Vec2, host::Vec3, host::Vec4, host::Quat, host::Mat4, host::kNoRotation;
using host::entities::Archetype, host::entities::Buffer, host::entities::Chunk, host::entities::CommandBuffer;
using host::entities::CommandWriter, host::entities::Entity, host::entities::EntityManager, host::entities::EntityVisitor;
using host::entities::Disabled, host::entities::Prefab, host::entities::FixedString32, host::entities::FixedString64;
using host::entities::LocalToWorld, host::entities::NonUniformScale, host::entities::Parent, host::entities::Rotation;
using host::entities::Query, host::entities::QueryDesc, host::entities::SortKey, host::entities::System;
using host::entities::Scale, host::entities::Translation, host::entities::SystemGroup, host::entities::World,
    host::entities::Xorshift;

// What an asset was baked to. It never changes, so jobs may read it, and it stays while an entity holds it.
// In a job, take it by reference: each copy is counted.
template <class T>
using Blob = std::shared_ptr<const T>;

}  // namespace ECS
