/*
 * Looks up the bones of a figure, starts its animation after a delay, and lifts figures out of
 * their parents for the time of skinning. The last works through two global events around skinning
 * and one list shared by all resolvers.
 */
#include "render/camera/CharacterBoneInfo.h"

#include "host/animation/Animator.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/objects/GameObject.h"

using host::SkinnedMeshRenderer;

REGISTER(CharacterBoneInfo);
REGISTER(BoneIndex);
REGISTER(ArtPlayAnimator);

host::Transform* CharacterBoneInfo::GetBone(int index) const {
  // A negative index becomes a huge size_t and so fails the same comparison as one past the end.
  return size_t(index) < std::min(m_BoneArray.size(), size_t(EStickBone::MaxCount)) ? m_BoneArray[size_t(index)].get() : nullptr;
}

host::Routine ArtPlayAnimator::PlayLater() {
  SetPlay(false);
  co_await host::Seconds(DelayTime);
  SetPlay(true);
}

void ArtPlayAnimator::SetPlay(bool play) {
  if (auto* animator = GetComponent<host::Animator>()) animator->SetBool("play", play);
}

namespace SlgGame {

REGISTER(SkinnedMeshJitterResolver);

void SkinnedMeshJitterResolver::OnEnable() {
  SkinnedMeshRenderer::BeforeSkinning() += {this, &SkinnedMeshJitterResolver::BeforeSkinning};
  SkinnedMeshRenderer::AfterSkinning() += {this, &SkinnedMeshJitterResolver::AfterSkinning};
}

void SkinnedMeshJitterResolver::OnDisable() {
  SkinnedMeshRenderer::BeforeSkinning() -= {this, &SkinnedMeshJitterResolver::BeforeSkinning};
  SkinnedMeshRenderer::AfterSkinning() -= {this, &SkinnedMeshJitterResolver::AfterSkinning};
}

std::vector<SkinnedMeshJitterResolver::Taken> SkinnedMeshJitterResolver::taken_;

void SkinnedMeshJitterResolver::BeforeSkinning() {
  if (!transform()->Parent()) return;
  // With siblings a and b, a is noted at 0 and leaves, so b is noted at 0 too. Putting back b
  // first and then a, both at 0, restores a, b.
  taken_.push_back({transform(), transform()->Parent(), transform()->SiblingIndex()});
  transform()->Parent(nullptr, false);
}

// All of them at once, the last one first: siblings keep their order.
void SkinnedMeshJitterResolver::AfterSkinning() {
  for (; !taken_.empty(); taken_.pop_back()) {
    const Taken& figure = taken_.back();
    // Either may have been destroyed during skinning.
    if (!figure.at || !figure.parent) continue;
    figure.at->Parent(figure.parent, false);
    figure.at->SiblingIndex(figure.place);
  }
}

}  // namespace SlgGame
