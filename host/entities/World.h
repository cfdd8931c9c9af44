#pragma once
// Entities, and the systems that are registered for a world of this name. In the frame loop, initialisation runs at the
// frame's start, simulation after Update, and presentation before or after LateUpdate.
#include "host/entities/System.h"
#include "host/entities/Xorshift.h"

namespace host::entities {

class World {
 public:
  enum class Presents : uint8_t { BeforeLateUpdate, AfterLateUpdate };

  // Makes its automatic systems. It runs once it joins the loop, or by Update.
  explicit World(std::string name);
  ~World();
  void JoinLoop(Presents presents);
  // One whole frame, by hand.
  void Update();

  // The living world named kDefaultWorld; none before the program has made it.
  static World* Default();

  const std::string& Name() const { return name_; }
  EntityManager& Entities() { return entities_; }
  // Scaled seconds, moved on at the start of each frame; the first frame is at 0.
  double ElapsedTime() const { return elapsed_; }
  float DeltaTime() const { return delta_; }
  // From the clock's milliseconds, so the same all through a frame; never 0.
  uint32_t RandomSeed() const;
  Xorshift NewRandom() const { return Xorshift(RandomSeed()); }

  // Null where the world has none.
  template <class T>
  T* GetExistingSystem() {
    return dynamic_cast<T*>(GetExistingSystem(ShortName(typeid(T))));
  }
  // Makes a registered system, whatever world it names, and places it by its marks. Also while the world runs.
  template <class T>
  T& GetOrCreateSystem() {
    return dynamic_cast<T&>(GetOrCreateSystem(ShortName(typeid(T))));
  }
  System* GetExistingSystem(std::string_view name);
  System& GetOrCreateSystem(std::string_view name);
  // One that is in no table.
  System& AddSystem(std::string name, std::unique_ptr<System> system, SystemMarks marks = {});

 private:
  System* Find(std::string_view name) const;
  System& Construct(std::string name, std::unique_ptr<System> system, SystemMarks marks);
  void Place(System& system);
  void Create(System& system);
  void Initialize();
  static void HookIntoLoop();

  std::string name_;
  EntityManager entities_;
  std::vector<std::unique_ptr<System>> systems_;
  std::vector<System*> created_;
  System *initialization_, *simulation_, *presentation_;
  Presents presents_ = Presents::AfterLateUpdate;
  double elapsed_ = 0;
  float delta_ = 0;
  bool started_ = false, inFrame_ = false;
};

}  // namespace host::entities
