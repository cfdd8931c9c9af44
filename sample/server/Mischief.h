#pragma once
// Makes a server's messages wrong while they stay well formed: fields missing, doubled or extreme, ids of other things, odd
// texts; messages lost, repeated or late. It knows no message by name: what looks right it learns from those that it is shown.
// The same seed and the same messages give the same mischief.
#include <google/protobuf/message.h>

#include <deque>
#include <map>
#include <memory>
#include <random>
#include <vector>

namespace sample {

class Mischief {
 public:
  using Message = google::protobuf::Message;
  using Owned = std::unique_ptr<Message>;

  // It makes up the messages to the client that stand in the same files as these.
  Mischief(unsigned seed, std::initializer_list<const google::protobuf::Descriptor*> neighbours);
  Owned New(uint32_t id) const;  // an empty one of those; none for another id

  void Learn(const Message& sound);
  void Spoil(Message& message);
  Owned MakeUp();
  // What goes out in place of a sound message: itself, spoiled or not; nothing; or more than one, older ones among them.
  std::vector<Owned> Pass(const Message& sound);

  size_t Below(size_t count) { return random_() % count; }
  bool OneIn(size_t count) { return Below(count) == 0; }
  template <class List>
  const auto& AnyOf(const List& list) {
    return *std::next(std::begin(list), std::ptrdiff_t(Below(std::size(list))));
  }

 private:
  using Field = google::protobuf::FieldDescriptor;

  template <class Kept>
  void Keep(std::vector<Kept>& kept, Kept one);
  const Message* Example(const google::protobuf::Descriptor* type);
  void Fill(Message& message, int depth);
  void SpoilField(Message& message, const Field& field);
  // Each to the field's value, or that of a list at `index`; -1 appends.
  void Give(Message& message, const Field& field, int index, bool odd, int depth = 0);
  int64_t Number(const Message& message, const Field& field, bool odd);
  std::string Text(const Message& message, const Field& field, bool odd);

  std::mt19937_64 random_;
  std::vector<const google::protobuf::Descriptor*> toClient_;
  std::map<const google::protobuf::Descriptor*, std::vector<Owned>> examples_;
  std::vector<int64_t> numbers_{0}, ids_{0};  // of 32 bits, and of 64
  std::vector<std::string> texts_{""};
  std::deque<Owned> late_;
};

}  // namespace sample
