/*
 * Checks the entity world from outside: tests make changes, then compare what lookups, queries and
 * command buffers give back. The small types at the top cover different kinds of storage, such as
 * plain, shared, per-chunk, buffer and clean-up. Each test on the `Entities` fixture gets a world
 * of its own, but the number of job threads is global and has to be put back afterwards. One long
 * test plays random changes against a simple model, and the others pin down single rules with a
 * few entities.
 */
#include <gmock/gmock.h>

#include <map>
#include <random>

#include "host/base/LogLines.h"
#include "host/entities/CommandBuffer.h"
#include "host/entities/EntityManager.h"
#include "host/entities/FixedString.h"
#include "host/entities/Jobs.h"

namespace host::entities {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

struct Number {
  int value = 0;
};
// The default isn't empty, so a cell that was only zeroed and never constructed can't pass for a
// new one.
struct Name {
  std::string value = "new";
};
struct Mark {};
// Two elements fit inline, so a third takes the buffer past its inline capacity.
struct Word {
  static constexpr int kInlineCapacity = 2;
  std::string value;
};
// Equality and hash leave out the payload, so two values with key 1 count as the same wherever
// they point. Keys 1 and 3 both hash to 1, which makes unequal values collide.
struct Cell {
  static constexpr bool kShared = true;
  int key = 0;
  std::shared_ptr<int> payload;
  bool operator==(const Cell& other) const { return key == other.key; }
  size_t Hash() const { return key % 2; }
};
// The field has no initializer, so the zero that the tests expect has to come from the world.
struct Visited {
  static constexpr bool kPerChunk = true;
  float at;
};
// EntityFields hands out the stored entity by reference, which lets command playback put the real
// entity in place of a deferred one.
struct Owner {
  static constexpr bool kCleanUp = true;
  Entity value;
  void EntityFields(EntityVisitor visit) { visit(value); }
};
struct Member {
  static constexpr int kInlineCapacity = 0;
  static constexpr bool kCleanUp = true;
  Entity value;
  void EntityFields(EntityVisitor visit) { visit(value); }
};
// Declares a write to Number without holding one. A query that wants to be the sole writer of
// Number passes over entities with this type, unless it asks for the type itself.
struct Counter {
  using WritesTo = Number;
};

class Entities : public testing::Test {
 protected:
  // The thread count outlives the fixture, so a test that changes it would otherwise affect the
  // ones after it.
  ~Entities() override { Jobs::ThreadCount(threads); }
  Query With(const QueryDesc& desc) { return world.CreateEntityQuery(desc); }
  EntityManager world;
  int threads = Jobs::ThreadCount();
};

// Every change is made to the world and to a Model alike, and the two are compared at the end. The
// fixed seed makes a failure repeatable.
TEST_F(Entities, KeepTheirValuesThroughAnyRunOfChanges) {
  struct Model {
    // A cell of -1 stands for an entity without the shared type, as the keys used here are 0 to 2.
    int number, cell = -1;
    std::optional<std::string> name;
    std::vector<std::string> words;
  };
  std::vector<std::pair<Entity, Model>> all;
  std::vector<Entity> gone;
  std::mt19937 random(7);
  for (int step = 0; step < 20000; ++step) {
    unsigned choice = random() % 10;
    if (all.empty() || choice < 2) {
      all.push_back({world.CreateWith(Number{step}), {step}});
      continue;
    }
    auto& [entity, model] = all[random() % all.size()];
    // Half of the texts get 30 extra characters, so that strings with heap memory are moved and
    // destroyed as well as short ones.
    std::string text = std::string(random() % 2 * 30, 'x') + std::to_string(step);
    if (choice == 2) {
      // `entity` refers into `all`, whose elements shift during the erase. The copy in `gone` is
      // what the lambda can compare with.
      gone.push_back(entity);
      world.DestroyEntity(entity);
      std::erase_if(all, [&](const auto& one) { return one.first == gone.back(); });
    } else if (choice == 3) {
      // The new pair copies the model before the vector grows, so the reference into `all` is
      // still good when it is read.
      all.push_back({world.Instantiate(entity), model});
    } else if (choice < 6) {
      ASSERT_EQ(world.AddComponentData(entity, Name{text}), !model.name);
      model.name = text;
    } else if (choice == 6 && step % 2) {
      // Number is there already and Mark, Name or Word may be either way, so this also covers
      // types that need no change.
      world.ChangeComponents(entity, Types<Mark, Number>(), Types<Name, Word>());
      ASSERT_TRUE(world.HasComponent<Mark>(entity));
      model.name.reset();
      model.words.clear();
    } else if (choice == 6) {
      ASSERT_EQ(world.RemoveComponent<Name>(entity), model.name.has_value());
      model.name.reset();
    } else if (choice == 7) {
      world.AddSharedComponentData(entity, Cell{model.cell = int(random() % 3)});
    } else if (choice == 8 || model.words.empty()) {
      // Also reached by choice 9 when there is no word to remove. AddBuffer must keep the earlier
      // words, or the lists would differ at the end.
      world.AddBuffer<Word>(entity).Add({model.words.emplace_back(text)});
    } else {
      world.GetBuffer<Word>(entity).RemoveAt(0);
      model.words.erase(model.words.begin());
    }
  }
  EXPECT_EQ(With(QueryDesc().All<Number>()).Count(), int(all.size()));
  // Many of these indices have been given out again by now. Only the version tells the old handle
  // from the new entity.
  for (Entity entity : gone) ASSERT_FALSE(world.Exists(entity));
  for (const auto& [entity, model] : all) {
    ASSERT_EQ(world.Read<Number>(entity).value, model.number);
    ASSERT_EQ(world.Find<Name>(entity) ? world.Read<Name>(entity).value : "", model.name.value_or(""));
    ASSERT_EQ(world.HasComponent<Cell>(entity) ? world.GetSharedComponentData<Cell>(entity).key : -1, model.cell);
    std::vector<std::string> words;
    for (const Word& word : world.FindBuffer<Word>(entity)) words.push_back(word.value);
    ASSERT_EQ(words, model.words);
  }
}

TEST_F(Entities, MisuseThrows) {
  Entity entity = world.CreateWith(Number{});
  EXPECT_FALSE(world.Exists({}));
  EXPECT_THROW(world.Read<Name>(entity), std::logic_error);
  EXPECT_THROW(world.AddComponent<Mark>(Entity{}), std::logic_error);
  // The entity is used again below, so the throw has to come before anything is destroyed, and the
  // walk has to be over once the exception has left it.
  EXPECT_THROW(With(QueryDesc().All<Number>()).ForEach([&](Entity one) { world.DestroyEntity(one); }), std::logic_error);
  Buffer<Word> words = world.AddBuffer<Word>(entity);
  EXPECT_THROW(words[0], std::out_of_range);
  // This moves the entity to another archetype, which ends the handle `words`. Only debug builds
  // are expected to notice its use.
  world.AddComponent<Mark>(entity);
#ifndef NDEBUG
  EXPECT_THROW(words.Add({}), std::logic_error);
#endif
  EXPECT_EQ(world.GetSingleton<Number>().value, 0);
  world.CreateWith(Number{});
  EXPECT_THROW(world.GetSingleton<Number>(), std::logic_error);
}

TEST_F(Entities, LingerWhileTheyHaveCleanUpTypes) {
  Entity entity = world.CreateWith(Number{1}, Owner{}, Prefab{});
  world.AddBuffer<Member>(entity).Add({entity});
  Entity copy = world.Instantiate(entity);
  EXPECT_FALSE(world.HasComponent<Owner>(copy) || world.HasComponent<Member>(copy) || world.HasComponent<Prefab>(copy));

  world.DestroyEntity(entity);
  // Destroying what is already destroyed does nothing, even though the entity still exists.
  world.DestroyEntity(entity);
  EXPECT_FALSE(world.IsAlive(entity) || world.HasComponent<Number>(entity));
  EXPECT_EQ(world.FindBuffer<Member>(entity)[0].value, entity);
  // What remains of an entity can still gain types. Mark is no clean-up type, so it doesn't keep
  // the entity once Owner and Member are gone.
  world.AddComponent<Mark>(entity);
  world.RemoveComponent<Owner>(entity);
  EXPECT_TRUE(world.Exists(entity));
  world.RemoveComponent<Member>(With(QueryDesc().All<Member>()));
  EXPECT_FALSE(world.Exists(entity));
}

TEST_F(Entities, QueriesChooseByTypes) {
  // Made before any entity, so it finds its matches only if archetypes that come later are shown
  // to existing queries.
  Query early = With(QueryDesc().All<Number>().None<Mark>());
  Entity plain = world.CreateWith(Number{}), marked = world.CreateWith(Number{}, Mark{}), named = world.CreateWith(Name{});
  Entity counted = world.CreateWith(Number{}, Counter{}), off = world.CreateWith(Number{}, Disabled{});
  Entity model = world.CreateWith(Number{}, Prefab{});
  // Disabled entities appear only where the query names Disabled, and prefabs only where it
  // includes them. The expected lists are compared in order, not as sets.
  const std::pair<Query, std::vector<Entity>> cases[] = {
      {early, {plain, counted}},
      {With(QueryDesc().Any<Mark, Name>()), {marked, named}},
      {With(QueryDesc().All<Number>().SoleWriterOf<Number>()), {plain, marked}},
      {With(QueryDesc().All<Number, Counter>().SoleWriterOf<Number>()), {counted}},
      {With(QueryDesc().All<Disabled>()), {off}},
      {With(QueryDesc().All<Number>().None<Mark, Counter>().IncludePrefabs()), {plain, model}},
      {world.CreateEntityQuery(std::array{QueryDesc().All<Name>(), QueryDesc().All<Counter>()}), {named, counted}},
  };
  for (const auto& [query, expected] : cases) {
    EXPECT_EQ(query.ToEntityArray(), expected);
    for (Entity one : {plain, marked, named, counted, off, model})
      EXPECT_EQ(query.Matches(one), std::ranges::count(expected, one) == 1);
  }
}

TEST_F(Entities, SharedValuesGroupThemAndGoWithTheLast) {
  auto first = std::make_shared<int>(), second = std::make_shared<int>();
  Entity a = world.CreateWith(Number{}), b = world.CreateWith(Number{}, Mark{}), c = world.CreateWith(Number{});
  world.AddSharedComponentData(a, Cell{1, first});
  // Equal to the value that `a` has, so `b` shares that one and the second payload isn't kept.
  world.AddSharedComponentData(b, Cell{1, second});
  world.AddSharedComponentData(c, Cell{3});
  EXPECT_EQ(world.GetSharedComponentData<Cell>(b).payload, first);
  Query all = With(QueryDesc().All<Cell>());
  EXPECT_THAT(all.Where(Cell{1}).ToEntityArray(), UnorderedElementsAre(a, b));
  EXPECT_THAT(With(QueryDesc().All<Cell, Mark>()).Where(Cell{1}).ToEntityArray(), ElementsAre(b));
  EXPECT_TRUE(all.Where(Cell{5}).IsEmpty());

  world.DestroyEntity(a);
  // With `a` gone, `b` was the last user of key 1. The stored value must go and release its
  // payload, which leaves the local pointer as the only owner.
  world.SetSharedComponentData(b, Cell{4});
  EXPECT_EQ(first.use_count(), 1);
  std::vector<const Cell*> values;
  world.GetAllUniqueSharedComponentData(values);
  auto key = [](int key) { return testing::Pointee(Cell{key}); };
  EXPECT_THAT(values, ElementsAre(key(0), key(3), key(4)));
}

TEST_F(Entities, PerChunkValuesStartAsZeroAndSurviveGrowth) {
  Query without = With(QueryDesc().All<Number>().None<Visited>());
  Entity old = world.CreateWith(Number{});
  world.AddComponent<Visited>(without);
  world.GetChunk(old)->ChunkValue<Visited>()->at = 5;
  // The copies join the family of `old`, and its chunk must keep the 5 however many arrive.
  for (int i = 0; i < 500; ++i) world.Instantiate(old);
  Entity young = world.CreateWith(Number{});
  // Only `young` still lacks the type, so the first call changes something and the second finds
  // nothing.
  EXPECT_TRUE(world.AddComponent<Visited>(without));
  EXPECT_FALSE(world.AddComponent<Visited>(without));
  EXPECT_EQ(world.GetChunk(old)->ChunkValue<Visited>()->at, 5);
  EXPECT_EQ(std::exchange(world.GetChunk(young)->ChunkValue<Visited>()->at, 7), 0);

  world.DestroyEntity(With(QueryDesc().All<Number>()));
  // The chunks that held 5 and 7 are empty by now, and neither value may turn up again for a new
  // entity.
  EXPECT_EQ(world.GetChunk(world.CreateEntity(world.CreateArchetype<Number, Visited>()))->ChunkValue<Visited>()->at, 0);
}

TEST_F(Entities, OnlyWritingAndArrivingCountAsChange) {
  Entity entity = world.CreateWith(Number{}, Name{});
  Query query = With(QueryDesc().All<Number>());
  // Each case pairs an action with whether it should mark Number as changed. The first one takes
  // Name writable but Number as const, so only Name may be marked.
  const std::pair<std::function<void()>, bool> cases[] = {
      {[&] {
         world.GetComponentData<Number>(entity);
         query.ForEach([](const Number&, Name&) {});
       },
       false},
      {[&] { query.ForEach([](Number&) {}); }, true},
      {[&] { world.SetComponentData(entity, Number{}); }, true},
      {[&] { world.AddComponent<Mark>(entity); }, true},
      {[&] { world.Instantiate(entity); }, true},
  };
  for (const auto& [act, changes] : cases) {
    uint32_t before = world.GlobalSystemVersion();
    world.NextSystemVersion();
    act();
    // The chunk is looked up after the action, because adding Mark moves the entity to another
    // one.
    EXPECT_EQ(world.GetChunk(entity)->DidChange<Number>(before), changes);
  }
}

TEST_F(Entities, CommandsResolveDeferredEntitiesAndSkipDestroyedOnes) {
  LogLines log;
  Entity dead = world.CreateWith(Number{}, Owner{}), parent = world.CreateWith(Number{});
  CommandBuffer commands;
  CommandWriter write = commands.Writer(1);
  // The twin is copied before the child gets its long name, so it must end up with the default
  // "new".
  Entity child = write.CreateEntity(world.CreateArchetype<Name>()), twin = write.Instantiate(child);
  write.SetComponentData(child, Name{std::string(40, 'c')});
  write.AddComponentData(child, Owner{twin});
  write.AddSharedComponentData(child, Cell{2});
  // The parent has no Name, so playback logs this command and goes on instead of throwing.
  write.SetComponentData(parent, Name{});
  write.AddBuffer<Member>(parent, std::array{Member{child}});
  write.AppendToBuffer(parent, Member{twin});
  write.AddComponentData(dead, Name{});
  // Owner is a clean-up type, so it outlasts the destruction and keeps this value, while Name must
  // not remain.
  write.SetComponentData(dead, Owner{parent});
  commands.Writer(0).DestroyEntity(dead);
  commands.Playback(world);

  Buffer<const Member> members = world.FindBuffer<Member>(parent);
  ASSERT_EQ(members.Length(), 2);
  EXPECT_EQ(world.Read<Owner>(members[0].value).value, members[1].value);
  EXPECT_EQ(world.Read<Name>(members[0].value).value, std::string(40, 'c'));
  EXPECT_EQ(world.Read<Name>(members[1].value).value, "new");
  EXPECT_EQ(world.GetSharedComponentData<Cell>(members[0].value).key, 2);
  EXPECT_FALSE(world.HasComponent<Name>(dead));
  EXPECT_EQ(world.Read<Owner>(dead).value, parent);
  EXPECT_THAT(log.Take(), HasSubstr("has no"));
  EXPECT_TRUE(commands.IsEmpty());
}

// The first one goes through each of its archetypes, and shows the later ones a short cut.
TEST_F(Entities, CommandsMakeLaterEntitiesLikeTheFirst) {
  for (int i = 0; i < 3; ++i) {
    CommandBuffer commands;
    CommandWriter write = commands.Writer();
    Entity made = write.CreateEntity(world.CreateArchetype<Name>());
    write.AddComponentData(made, Number{i});
    write.AddComponent<Mark>(made);
    write.RemoveComponent<Mark>(made);
    // The element names the entity still being made, so it has to be resolved to the real one on
    // the short cut too.
    write.AddBuffer<Member>(made, std::array{Member{made}});
    commands.Playback(world);
  }
  int count = 0;
  With(QueryDesc().All<Name, Number, Member>().None<Mark>())
      .ForEach([&](Entity entity, const Name& name, const Number& number, Buffer<const Member> members) {
        EXPECT_EQ(name.value, "new");
        // The entities must also come in the order of their making, with 0, 1 and 2 as their
        // numbers.
        EXPECT_EQ(number.value, count++);
        EXPECT_EQ(members[0].value, entity);
      });
  EXPECT_EQ(count, 3);
}

TEST_F(Entities, CommandsComeOutTheSameOnAnyNumberOfThreads) {
  auto run = [](int threads) {
    Jobs::ThreadCount(threads);
    EntityManager world;
    std::vector<Entity> many(20000);
    world.CreateEntities(world.CreateArchetype<Number>(), many);
    Entity list = world.CreateEntity(world.CreateArchetype<Member>());
    CommandBuffer commands;
    for (int pass = 0; pass < 2; ++pass)
      world.CreateEntityQuery(QueryDesc().All<Number>()).ParallelForEach([&](Entity entity, SortKey key) {
        // The passes take different entities but use the same three sort keys, so commands from
        // both meet under one key.
        if (entity.Index % 9 != pass) return;
        CommandWriter write = commands.Writer(key % 3);
        write.AppendToBuffer(list, Member{entity});
        write.AppendToBuffer(list, Member{write.CreateEntity()});
      });
    commands.Playback(world);
    std::vector<int> indices;
    // The list also holds entities made during playback, so their order of creation is compared
    // along with the order of appending.
    for (const Member& member : world.FindBuffer<Member>(list)) indices.push_back(member.value.Index);
    return indices;
  };
  std::vector<int> alone = run(1);
  // Indices run from 1 to 20000. Pass 0 takes the 2222 multiples of 9, pass 1 the 2223 with
  // remainder 1, and each of these 4445 appends two members.
  EXPECT_EQ(alone.size(), 8890u);
  EXPECT_EQ(run(8), alone);
}

TEST_F(Entities, JobsAllRunThoughSomeThrow) {
  for (int threads : {1, 4}) {
    Jobs::ThreadCount(threads);
    std::vector<int> runs(1000);
    auto work = [&](int index) {
      Jobs::ParallelFor(2, [&](int) { ++runs[index]; });
      // Indices 399 and 799 throw. The caller must get 399, the lower one, on any number of
      // threads, and all other indices must still run.
      if (index % 400 == 399) throw index;
    };
    EXPECT_THAT([&] { Jobs::ParallelFor(1000, work); }, testing::Throws<int>(399));
    EXPECT_THAT(runs, testing::Each(2));
  }
}

TEST(FixedStrings, AreCutBetweenCharacters) {
  EXPECT_EQ(FixedString32(std::string(40, 'a')).Length(), 29);
  // The text takes 1 + 10 * 3 = 31 bytes in UTF-8 and 29 fit. Nine of the wide characters make 28,
  // and the tenth is dropped whole instead of being split.
  EXPECT_EQ(FixedString32("a骨骨骨骨骨骨骨骨骨骨").View(), "a骨骨骨骨骨骨骨骨骨");
  EXPECT_EQ(FixedString64(std::string(70, 'a')).Length(), 61);
}

}  // namespace
}  // namespace host::entities
