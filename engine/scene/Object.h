#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Component;
class Scene;

// A thing in the scene tree: a named place with a rectangle, its components and its children.
//
// The rectangle hangs on the parent's: `anchorMin` and `anchorMax` are fractions of the parent's rectangle ((0,0) its
// lower left, (1,1) its upper right corner), `sizeDelta` is the size beyond the span of the anchors, and
// `anchoredPosition` leads from the anchors' middle (weighted by the pivot) to the pivot. An object without a size is
// simply a point.
class Object : public Tracked {
  public:
    explicit Object(std::string name = "");
    ~Object() override;

    std::string name;

    // --- The tree. Parents own their children.
    Object* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Object>>& children() const { return children_; }
    Scene* scene() const { return scene_; }
    Object& AddChild(std::string name);
    Object& AddChild(std::unique_ptr<Object> child);
    // Moves the object under another parent, as its last child. It keeps its place, turn and scale within the parent,
    // or, where asked, on the canvas.
    void SetParent(Object& parent, bool keepWorldPosition = false);
    int siblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFront();  // last among its siblings: drawn last, hit first
    void MoveToBack();
    // The hooks run and all handles expire now; the memory goes at the end of the frame, so that an object may
    // destroy itself in its own hook.
    void Destroy();
    void DestroyChildren();
    bool IsDestroyed() const { return destroyed_; }
    bool IsBelow(const Object& ancestor) const;  // the ancestor itself counts

    // A child path ("main/square"); none when there is no such child.
    Object* FindPath(std::string_view path) const;
    // The first descendant of that name, in tree order.
    Object* FindDeep(std::string_view name, bool includeInactive = true) const;
    // Calls visit(Object&) for this object and all below it, parents first. Returning false from a visitor that
    // returns bool skips what lies below.
    template <class F>
    void Walk(F&& visit, bool includeInactive = true);

    // --- Activity: an object takes part while it and all above it are active.
    void SetActive(bool active);
    bool activeSelf() const { return activeSelf_; }
    bool activeInScene() const { return activeInScene_; }

    // --- Components.
    template <class T, class... Args>
    T& Add(Args&&... args) {
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        T& component = *made;
        Attach(std::move(made));
        return component;
    }
    Component& Attach(std::unique_ptr<Component> component);
    template <class T>
    T* Get() const;
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // The nearest T on this object or above it.
    template <class T>
    T* GetAbove() const;
    template <class T>
    std::vector<T*> GetAllBelow(bool includeInactive = true);
    void Remove(Component& component);
    const std::vector<std::unique_ptr<Component>>& components() const { return components_; }

    // --- Place. Rotation is in degrees, counter-clockwise.
    Vec2 localPosition() const;  // of the pivot, from the parent's pivot
    void SetLocalPosition(Vec2 position);
    float rotation() const { return rotation_; }
    void SetRotation(float degrees);
    Vec2 scale() const { return scale_; }
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale({scale, scale}); }
    Vec2 worldPosition() const;
    void SetWorldPosition(Vec2 position);
    const Transform2D& worldTransform() const;  // from this object's space (origin at the pivot) to the canvas
    Vec2 ToLocal(Vec2 worldPoint) const { return worldTransform().Inverse().Apply(worldPoint); }
    Vec2 ToWorld(Vec2 localPoint) const { return worldTransform().Apply(localPoint); }

    // --- Rectangle.
    Vec2 anchorMin() const { return anchorMin_; }
    Vec2 anchorMax() const { return anchorMax_; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 pivot() const { return pivot_; }
    void SetPivot(Vec2 pivot);
    Vec2 anchoredPosition() const { return anchoredPosition_; }
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    Vec2 size() const { return size_; }  // the resulting width and height
    void SetSize(Vec2 size);             // sets sizeDelta so that size() is this
    Rect rect() const;                   // in this object's own space, around the pivot
    bool ContainsWorld(Vec2 worldPoint) const { return rect().Contains(ToLocal(worldPoint)); }

    // --- How it is drawn.
    // Opacity of the whole subtree.
    float alpha() const { return alpha_; }
    void SetAlpha(float alpha);
    float worldAlpha() const;
    // Everything is drawn by rising order, and in tree order among equals. An object without an order of its own
    // takes its parent's; the root's is 0. One scale for sprites, interface, text and particles.
    std::optional<int> order() const { return order_; }
    void SetOrder(std::optional<int> order);
    // Added to the order of this object and all below it, their own orders included: lifts a card above its neighbours.
    int orderShift = 0;
    int worldOrder() const;
    // False: neither this object nor anything below it answers to the pointer.
    bool touchable = true;

  private:
    friend class Scene;
    friend class Component;
    Object& Link(std::unique_ptr<Object> child);
    std::unique_ptr<Object> Unlink();  // out of its parent's list
    void JoinScene();                  // the parent's
    void EnterScene(Scene* scene);
    void RefreshActive();
    void Create(Component& component);   // its OnCreate, once it is due
    void Refresh(Component& component);  // brings its hooks up to date with the activity
    void RunDestroyHooks();
    void RetireAll();
    void Invalidate();   // the place changed: the transforms below must be worked out anew
    void RefreshSize();  // at once, so that OnResize comes at once

    Scene* scene_ = nullptr;
    Object* parent_ = nullptr;
    std::vector<std::unique_ptr<Object>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    bool activeSelf_ = true, activeInScene_ = false, destroyed_ = false;

    Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vec2 anchoredPosition_, sizeDelta_, scale_{1, 1};
    float rotation_ = 0, alpha_ = 1;
    std::optional<int> order_;

    Vec2 size_;
    mutable bool dirty_ = true;  // then all below are dirty too
    mutable Transform2D world_;
};

template <class T>
T* Object::Get() const {
    for (const auto& component : components_)
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
T* Object::GetAbove() const {
    for (const Object* at = this; at; at = at->parent_)
        if (T* found = at->Get<T>()) return found;
    return nullptr;
}

template <class F>
void Object::Walk(F&& visit, bool includeInactive) {
    if (!includeInactive && !activeSelf_) return;
    if constexpr (std::is_same_v<std::invoke_result_t<F&, Object&>, bool>) {
        if (!visit(*this)) return;
    } else {
        visit(*this);
    }
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->Walk(visit, includeInactive);
}

template <class T>
std::vector<T*> Object::GetAllBelow(bool includeInactive) {
    std::vector<T*> all;
    Walk(
        [&](Object& object) {
            for (const auto& component : object.components_)
                if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
        },
        includeInactive);
    return all;
}

}  // namespace engine
