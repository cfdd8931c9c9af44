/*
 * Builds empty protobuf messages at run time from the .proto files themselves: the constructor
 * imports each schema, and New looks a type up by name. A message leans on the factory and pool
 * held here, so it must be gone before its Peers is.
 */
#pragma once
#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

namespace SlgGame::Message {

// For tests: what protobuf itself makes of schema/messages.
class Peers : google::protobuf::compiler::MultiFileErrorCollector {
 public:
  Peers() {
    tree_.MapPath("", "schema/messages");
    // Roots are searched in the order they are mapped, so a schema file hides one of the same name
    // here.
    tree_.MapPath("", "/usr/include");
    for (auto& entry : std::filesystem::recursive_directory_iterator("schema/messages"))
      if (entry.path().extension() == ".proto") importer_.Import(entry.path().lexically_relative("schema/messages"));
  }
  std::unique_ptr<google::protobuf::Message> New(std::string name) {
    // "A::B" is looked up as "wire.A.B".
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    const auto* type = importer_.pool()->FindMessageTypeByName("wire." + name);
    if (!type) throw std::runtime_error("no peer of " + name);
    return std::unique_ptr<google::protobuf::Message>(factory_.GetPrototype(type)->New());
  }

 private:
  void AddError(const std::string& file, int line, int, const std::string& message) override {
    // Protobuf counts lines from 0.
    ADD_FAILURE() << file << ":" << line + 1 << ": " << message;
  }
  google::protobuf::compiler::DiskSourceTree tree_;
  google::protobuf::compiler::Importer importer_{&tree_, this};
  google::protobuf::DynamicMessageFactory factory_;
};

}  // namespace SlgGame::Message
