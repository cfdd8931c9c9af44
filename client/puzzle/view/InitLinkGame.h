#pragma once
// On the screen "UI-Link". In its first frame it starts the level, so set level, seed and bonuses before. It then steps
// the logic, and makes chains of what the finger passes over. The board has the last word on them.
#include "host/objects/Component.h"
#include "puzzle/view/DisplayLevel.h"

namespace Assets::AOTAssembly::Game::Link {

class GeneralInput;

class InitLinkGame : public host::Component {
  DESCRIBE(InitLinkGame, host::Component)

 public:
  static constexpr const char* DefaultLevel = "default.bytes";
  static InitLinkGame* GetInstance();

  // The asset's name. Empty is the default level; none is the same, but read anew each time.
  const std::optional<std::string>& LoadLevel() const { return loadLevel_; }
  void LoadLevel(std::optional<std::string> name) { loadLevel_ = std::move(name); }
  // 0 takes the clock's.
  int32_t LevelSeed() const { return levelSeed_; }
  void LevelSeed(int32_t seed) { levelSeed_ = seed; }
  const std::vector<EBonusType>& BounsTypes() const { return bounsTypes_; }
  void BounsTypes(std::vector<EBonusType> types) { bounsTypes_ = std::move(types); }

  Level* ServerLevel() const { return serverLevel.get(); }
  const std::vector<Ref<ChipData>>& MatchList() const { return matchList; }

  // Ends the level. Harmless without one.
  void Clear();
  // A chain must start on one of them, and be as long as they are many. None ends the guide.
  void SetGuideChips(const PositionSet* positions);
  void DisableInput();
  void EnabeInput();
  void RefreshRect() { displayLevel->RefreshRect(); }

  static void Swap(int32_t& a, int32_t& b) { std::swap(a, b); }
  // The cells on the line, without its start. The same whichever way it is walked.
  static std::vector<Position> GetIntegerPoints(Position start, Position end);

  int32_t CurSelectChipId = 0;  // of the last chain's last colour chip
  const std::unique_ptr<DisplayLevel> displayLevel = std::make_unique<DisplayLevel>();
  std::shared_ptr<Level> serverLevel;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kFixedUpdate; }
  void Awake() override;
  void OnEnable() override;
  void OnScreenShown(bool) override { OnEnable(); }
  void Start() override;
  void FixedUpdate() override;
  void Update() override { displayLevel->Update(); }
  void OnDestroy() override;

 private:
  static constexpr size_t kMinLinkCount = 2;

  void Init();
  Held<PBLevelSetting> ReadLevel(const std::string& asset) const;

  void OnPressDown(const host::Vec3& position);
  void OnMove(const host::Vec3& position);
  void OnPressUp(const host::Vec3& position);
  void EndPress();
  void OnLevelSetup(Level*) { GiveUp(); }
  void AddChiByEndPoint(Position target);
  void AddToList(ChipData* chip);
  void StartChain(ChipData* chip);
  bool Joins(const ChipData& chip) const;
  void DoAdd(ChipData* chip);
  void StepBack();
  void Submit();
  void TellGivenUp();
  void GiveUp();
  void DropChain();
  ChipData* LastOf(EChipType type) const;
  void Scale(const ChipData& chip, DisplayChipScaleType type);
  void SetChipGray(bool gray);
  void PlaceLine(size_t index);

  std::optional<std::string> loadLevel_;
  int32_t levelSeed_ = 0;
  std::vector<EBonusType> bounsTypes_;
  Ref<GeneralInput> generalInput;
  Ref<host::GameObject> lineRoot;
  bool isGuide = false, pressed = false;
  PositionSet guidePos;
  std::vector<Ref<ChipData>> matchList;
  std::vector<std::unique_ptr<GameObjectResource>> lineList;
  size_t minLinkCount = kMinLinkCount;
  host::Vec3 lastPosition{0};
};

}  // namespace Assets::AOTAssembly::Game::Link
