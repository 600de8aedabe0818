#pragma once

#include <cstddef>
#include <utility>

namespace engine {

// A node that is in at most one list and leaves it when destroyed. A copy is in none.
class ListNode {
 public:
  ListNode() = default;
  ListNode(const ListNode&) {}
  ListNode& operator=(const ListNode&) = delete;
  ~ListNode() { Unlink(); }

  bool Linked() const { return _next != nullptr; }
  void Unlink() {
    if (!_next) return;
    _prev->_next = _next;
    _next->_prev = _prev;
    _prev = _next = nullptr;
  }

 private:
  template <class Node>
  friend class LinkedList;
  ListNode* _prev = nullptr;
  ListNode* _next = nullptr;
};

// Nodes in order of arrival, owned elsewhere. Taking them out one by one stays correct while nodes come
// and go in between.
template <class Node>
class LinkedList {
 public:
  LinkedList() { _head._prev = _head._next = &_head; }
  LinkedList(const LinkedList&) = delete;
  ~LinkedList() {
    while (First()) First()->Unlink();
    _head._next = nullptr;
  }

  bool Empty() const { return _head._next == &_head; }
  Node* First() { return Empty() ? nullptr : static_cast<Node*>(_head._next); }
  void Append(Node& node) {
    node.Unlink();
    ListNode& link = node;
    link._prev = _head._prev;
    link._next = &_head;
    _head._prev->_next = &link;
    _head._prev = &link;
  }
  // Moves all nodes of `other` behind those here.
  void TakeAll(LinkedList& other) {
    if (other.Empty()) return;
    auto *first = other._head._next, *last = other._head._prev;
    other._head._prev = other._head._next = &other._head;
    first->_prev = _head._prev;
    last->_next = &_head;
    _head._prev->_next = first;
    _head._prev = last;
  }
  size_t Count() const {
    size_t count = 0;
    for (auto* node = _head._next; node != &_head; node = node->_next) ++count;
    return count;
  }

 private:
  ListNode _head;
};

}  // namespace engine
