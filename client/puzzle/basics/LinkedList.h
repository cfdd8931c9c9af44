#pragma once
#include <utility>

namespace Assets::AOTAssembly::Game::Link {

template <class T>
struct LinkedListNode {
  T Value{};
  LinkedListNode *Next = nullptr, *Previous = nullptr;
};

// A list whose nodes may be kept by their elements. Nodes that were taken out serve again, so chips that pass through
// a cell need no memory.
template <class T>
class LinkedList {
 public:
  using Node = LinkedListNode<T>;

  LinkedList() = default;
  LinkedList(const LinkedList&) = delete;
  LinkedList& operator=(const LinkedList&) = delete;
  ~LinkedList() {
    for (Node* chain : {first_, spare_})
      while (chain) delete std::exchange(chain, chain->Next);
  }

  Node* First() const { return first_; }
  int Count() const { return count_; }

  Node* AddLast(T value) { return AddBefore(nullptr, std::move(value)); }
  // Before none is at the end.
  Node* AddBefore(Node* next, T value) {
    Node* node = spare_ ? std::exchange(spare_, spare_->Next) : new Node;
    node->Value = std::move(value);
    node->Next = next;
    node->Previous = std::exchange(next ? next->Previous : last_, node);
    (node->Previous ? node->Previous->Next : first_) = node;
    ++count_;
    return node;
  }
  T Remove(Node* node) {
    (node->Previous ? node->Previous->Next : first_) = node->Next;
    (node->Next ? node->Next->Previous : last_) = node->Previous;
    node->Next = std::exchange(spare_, node);
    --count_;
    return std::exchange(node->Value, T{});
  }
  template <class Test>
  Node* Find(Test test) const {
    Node* node = first_;
    while (node && !test(node->Value)) node = node->Next;
    return node;
  }

  struct Iterator {
    Node* node;
    const T& operator*() const { return node->Value; }
    void operator++() { node = node->Next; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {first_}; }
  Iterator end() const { return {nullptr}; }

 private:
  Node *first_ = nullptr, *last_ = nullptr, *spare_ = nullptr;
  int count_ = 0;
};

// An element that knows its place in a list of T, which is some kind of pointer to it.
template <class T>
class ILinkedListNode {
 public:
  LinkedListNode<T>* Node() const { return node_; }
  void Node(LinkedListNode<T>* node) { node_ = node; }

 protected:
  ~ILinkedListNode() = default;

 private:
  LinkedListNode<T>* node_ = nullptr;
};

struct LinkedListExtend {
  template <class T>
  static const T& AddNode(LinkedList<T>& list, T item) {
    LinkedListNode<T>* node = list.AddLast(std::move(item));
    node->Value->Node(node);
    return node->Value;
  }
  // Gives what the list held of the item; nothing where the item has no node.
  template <class T>
  static T RemoveNode(LinkedList<T>& list, ILinkedListNode<T>& item) {
    LinkedListNode<T>* node = item.Node();
    item.Node(nullptr);
    return node ? list.Remove(node) : T{};
  }
};

}  // namespace Assets::AOTAssembly::Game::Link
