#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/dynamic_message.h>

#include <iomanip>
#include <random>

#include "messages/all.h"
#include "messages/game/MsgDef.h"

namespace SlgGame::Message {
namespace {

using Bytes = std::vector<uint8_t>;

std::string Hex(std::span<const uint8_t> bytes) {
  std::ostringstream out;
  for (uint8_t byte : bytes) out << std::hex << std::setfill('0') << std::setw(2) << int(byte) << ' ';
  return out.str();
}
// What protobuf itself makes of schema/messages.
class Peers : google::protobuf::compiler::MultiFileErrorCollector {
 public:
  Peers() {
    tree_.MapPath("", "schema/messages");
    tree_.MapPath("", "/usr/include");
    for (auto& entry : std::filesystem::recursive_directory_iterator("schema/messages"))
      if (entry.path().extension() == ".proto") importer_.Import(entry.path().lexically_relative("schema/messages"));
  }
  std::unique_ptr<google::protobuf::Message> New(std::string name) {
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    const auto* type = importer_.pool()->FindMessageTypeByName("wire." + name);
    if (!type) throw std::runtime_error("no peer of " + name);
    return std::unique_ptr<google::protobuf::Message>(factory_.GetPrototype(type)->New());
  }

 private:
  void AddError(const std::string& file, int line, int, const std::string& message) override {
    ADD_FAILURE() << file << ":" << line + 1 << ": " << message;
  }
  google::protobuf::compiler::DiskSourceTree tree_;
  google::protobuf::compiler::Importer importer_{&tree_, this};
  google::protobuf::DynamicMessageFactory factory_;
};

struct Random {
  std::mt19937_64 engine{7};
  int64_t Below(int64_t end) { return int64_t(engine() % uint64_t(end)); }
  int64_t Number() {
    int64_t number = int64_t(engine() >> Below(64));
    return Below(4) ? number : -number;
  }
  std::string Text() { return std::string(size_t(Below(20) ? Below(12) : Below(20000)), char('a' + Below(26))); }
};

void Fill(google::protobuf::Message& message, Random& random, int depth = 0) {
  const auto* type = message.GetDescriptor();
  const auto* access = message.GetReflection();
  using Field = google::protobuf::FieldDescriptor;
  for (int i = 0; i < type->field_count(); ++i) {
    const Field* field = type->field(i);
    bool record = field->cpp_type() == Field::CPPTYPE_MESSAGE;
    if (!field->is_required() && (random.Below(2) || (record && random.Below(4) < depth))) continue;
    for (int64_t count = field->is_repeated() ? random.Below(4) : 1; count > 0; --count) {
#define PUT(kind, value) field->is_repeated() ? access->Add##kind(&message, field, value) : access->Set##kind(&message, field, value)
      switch (field->cpp_type()) {
        case Field::CPPTYPE_INT32: PUT(Int32, int32_t(random.Number())); break;
        case Field::CPPTYPE_INT64: PUT(Int64, random.Number()); break;
        case Field::CPPTYPE_UINT32: PUT(UInt32, uint32_t(random.Number())); break;
        case Field::CPPTYPE_BOOL: PUT(Bool, random.Below(2)); break;
        case Field::CPPTYPE_FLOAT: PUT(Float, float(random.Number()) / 7); break;
        case Field::CPPTYPE_DOUBLE: PUT(Double, double(random.Number()) / 7); break;
        case Field::CPPTYPE_STRING: PUT(String, random.Text()); break;
        case Field::CPPTYPE_ENUM: PUT(Enum, field->enum_type()->value(int(random.Below(field->enum_type()->value_count())))); break;
        case Field::CPPTYPE_MESSAGE:
          Fill(field->is_repeated() ? *access->AddMessage(&message, field) : *access->MutableMessage(&message, field), random, depth + 1);
          break;
        default: FAIL() << field->full_name();
      }
#undef PUT
    }
  }
}

template <class T>
Held<MessageBase> New() { return T::New(); }

TEST(Messages, SpeakWithPeersOfTheSameSchema) {
  Peers peers;
  Random random;
  struct { const char* name; Held<MessageBase> (*make)(); } kinds[] = {
#define KIND(space, name) {#space "::" #name, &New<::space::name>},
      EVERY_MESSAGE(KIND)
#undef KIND
  };
  for (const auto& kind : kinds) {
    auto peer = peers.New(kind.name);
    for (int round = 0; round < 20; ++round) {
      peer->Clear();
      Fill(*peer, random);
      std::string sent = peer->SerializeAsString();
      std::span<const uint8_t> bytes(reinterpret_cast<const uint8_t*>(sent.data()), sent.size());
      Held<MessageBase> message = kind.make();
      message->MergeFrom(bytes);
      Bytes written(sent.size());
      ASSERT_EQ(message->WriteTo(written), sent.size()) << kind.name;
      ASSERT_TRUE(std::ranges::equal(written, bytes)) << kind.name << "\n" << Hex(bytes) << "\n" << Hex(written);
      ASSERT_EQ(message->SerializedSize(), int32_t(sent.size())) << kind.name;
    }
  }
}

}  // namespace
}  // namespace SlgGame::Message
