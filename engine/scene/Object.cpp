#include "engine/scene/Object.h"

#include <algorithm>

#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

// Calls visit(item) for each child or component although visits may add, move or destroy some. After such a change it
// starts again, so `visit` must do nothing the second time.
template <class T, class F>
void EachSafely(const std::vector<std::unique_ptr<T>>& items, F&& visit) {
    for (size_t i = 0; i < items.size();) {
        T* item = items[i].get();
        visit(*item);
        i = i < items.size() && items[i].get() == item ? i + 1 : 0;
    }
}

size_t IndexOf(const std::vector<std::unique_ptr<Object>>& children, const Object* child) {
    // From the back, where the newest are: those come and go most.
    size_t i = children.size();
    while (i > 0 && children[i - 1].get() != child) --i;
    return i - 1;
}

}  // namespace

Object::Object(std::string name) : name(std::move(name)) {}

Object::~Object() {
    if (!destroyed_) RunDestroyHooks();
}

// --- The tree

Object& Object::AddChild(std::string name) {
    return AddChild(std::make_unique<Object>(std::move(name)));
}

Object& Object::AddChild(std::unique_ptr<Object> added) {
    Object& child = Link(std::move(added));
    child.JoinScene();
    return child;
}

Object& Object::Link(std::unique_ptr<Object> added) {
    Object& child = *added;
    children_.push_back(std::move(added));
    child.parent_ = this;
    child.dirty_ = false;  // so that Invalidate reaches what lies below
    child.Invalidate();
    child.RefreshSize();
    return child;
}

void Object::JoinScene() {
    RefreshActive();  // leaves its old scene
    EnterScene(parent_->scene_);
    RefreshActive();
}

std::unique_ptr<Object> Object::Unlink() {
    auto& siblings = parent_->children_;
    const size_t index = IndexOf(siblings, this);
    std::unique_ptr<Object> self = std::move(siblings[index]);
    siblings.erase(siblings.begin() + static_cast<std::ptrdiff_t>(index));
    return self;
}

void Object::SetParent(Object& parent, bool keepWorldPosition) {
    if (!parent_ || destroyed_ || parent.IsBelow(*this)) return;
    if (parent_ == &parent) {
        MoveToFront();
        return;
    }
    if (keepWorldPosition) {
        const Transform2D world = worldTransform();
        // What the object's own transform must be under the new parent. Skew, which only an uneven scale above a
        // turned object brings, is dropped.
        const Transform2D own = parent.worldTransform().Inverse() * world;
        const float width = std::sqrt(own.a * own.a + own.b * own.b);
        const float determinant = own.a * own.d - own.b * own.c;
        const bool mirrored = scale_.x < 0;
        if (width > 0) {
            rotation_ = std::atan2(mirrored ? -own.b : own.b, mirrored ? -own.a : own.a) * 57.29577951308232f;
            scale_ = {mirrored ? -width : width, (mirrored ? -determinant : determinant) / width};
        }
        parent.Link(Unlink());
        SetWorldPosition({world.tx, world.ty});
    } else {
        parent.Link(Unlink());
    }
    JoinScene();
}

int Object::siblingIndex() const {
    return parent_ ? static_cast<int>(IndexOf(parent_->children_, this)) : 0;
}

void Object::SetSiblingIndex(int index) {
    if (!parent_) return;
    auto& siblings = parent_->children_;
    const auto from = siblings.begin() + siblingIndex();
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

void Object::MoveToFront() {
    if (parent_ && parent_->children_.back().get() != this)
        SetSiblingIndex(static_cast<int>(parent_->children_.size()));
}

void Object::MoveToBack() {
    SetSiblingIndex(0);
}

void Object::Destroy() {
    if (destroyed_) return;
    Scene* scene = scene_;
    destroyed_ = true;
    RefreshActive();
    RunDestroyHooks();
    RetireAll();
    if (!parent_) return;  // whoever holds it lets go of it
    std::unique_ptr<Object> self = Unlink();
    parent_ = nullptr;
    if (scene) scene->Bury(std::move(self));
}

void Object::DestroyChildren() {
    for (size_t i = children_.size(); i-- > 0;)
        if (i < children_.size()) children_[i]->Destroy();
}

void Object::RunDestroyHooks() {
    destroyed_ = true;
    // Where a hook of the hiding itself destroys the object, that hiding has not reached everything yet.
    activeInScene_ = false;
    EachSafely(components_, [this](Component& component) { Refresh(component); });
    EachSafely(components_, [](Component& component) {
        if (!component.created_) return;
        component.created_ = false;
        component.OnDestroy();
    });
    EachSafely(children_, [](Object& child) {
        if (!child.destroyed_) child.RunDestroyHooks();
    });
}

void Object::RetireAll() {
    Retire();
    for (const auto& component : components_) component->Retire();
    for (const auto& child : children_) child->RetireAll();
}

bool Object::IsBelow(const Object& ancestor) const {
    const Object* at = this;
    while (at && at != &ancestor) at = at->parent_;
    return at != nullptr;
}

Object* Object::FindPath(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children_) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        if (Object* found = child->FindPath(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Object* Object::FindDeep(std::string_view name, bool includeInactive) const {
    for (const auto& child : children_) {
        if (!includeInactive && !child->activeSelf_) continue;
        if (child->name == name) return child.get();
        if (Object* found = child->FindDeep(name, includeInactive)) return found;
    }
    return nullptr;
}

// --- Activity

void Object::SetActive(bool active) {
    activeSelf_ = active;
    RefreshActive();
}

void Object::EnterScene(Scene* scene) {
    if (scene_ == scene) return;
    scene_ = scene;
    for (const auto& child : children_) child->EnterScene(scene);
}

void Object::RefreshActive() {
    const bool aboveActive = parent_ ? parent_->activeInScene_ && parent_->scene_ == scene_ : scene_ != nullptr;
    const bool active = activeSelf_ && !destroyed_ && aboveActive;
    if (active == activeInScene_) return;
    activeInScene_ = active;
    // Hooks may change everything again: each step goes by the state that it finds.
    EachSafely(components_, [this](Component& component) { Create(component); });
    EachSafely(components_, [this](Component& component) { Refresh(component); });
    EachSafely(children_, [](Object& child) { child.RefreshActive(); });
}

void Object::Create(Component& component) {
    if (!activeInScene_ || component.created_ || component.IsRetired()) return;
    component.created_ = true;
    component.OnCreate();
}

void Object::Refresh(Component& component) {
    if (component.IsRetired()) return;
    Create(component);
    const bool active = component.IsActive();
    if (active == component.active_) return;
    component.active_ = active;
    if (active) {
        scene_->Enter(component);
        component.OnEnable();
    } else {
        component.OnDisable();
    }
}

// --- Components

Component& Object::Attach(std::unique_ptr<Component> added) {
    Component& component = *added;
    component.object_ = this;
    components_.push_back(std::move(added));
    Refresh(component);
    return component;
}

void Object::Remove(Component& component) {
    const auto is = [&](const auto& each) { return each.get() == &component; };
    if (std::none_of(components_.begin(), components_.end(), is)) return;
    component.SetEnabled(false);
    if (component.created_) {
        component.created_ = false;
        component.OnDestroy();
    }
    // The hooks may have changed the list.
    const auto found = std::find_if(components_.begin(), components_.end(), is);
    if (found == components_.end()) return;
    component.Retire();
    std::unique_ptr<Component> removed = std::move(*found);
    components_.erase(found);
    if (scene_) scene_->Bury(std::move(removed));
}

// --- Place

Vec2 Object::localPosition() const {
    if (!parent_) return anchoredPosition_;
    const Vec2 anchor = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
    return parent_->size_ * (anchor - parent_->pivot_) + anchoredPosition_;
}

void Object::SetLocalPosition(Vec2 position) {
    SetAnchoredPosition(anchoredPosition_ + position - localPosition());
}

void Object::SetRotation(float degrees) {
    if (rotation_ == degrees) return;
    rotation_ = degrees;
    Invalidate();
}

void Object::SetScale(Vec2 scale) {
    if (scale_ == scale) return;
    scale_ = scale;
    Invalidate();
}

Vec2 Object::worldPosition() const {
    const Transform2D& world = worldTransform();
    return {world.tx, world.ty};
}

void Object::SetWorldPosition(Vec2 position) {
    SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

const Transform2D& Object::worldTransform() const {
    if (dirty_) {
        const Transform2D own = Transform2D::Make(localPosition(), rotation_, scale_);
        world_ = parent_ ? parent_->worldTransform() * own : own;
        dirty_ = false;
    }
    return world_;
}

void Object::Invalidate() {
    if (dirty_) return;
    dirty_ = true;
    for (const auto& child : children_) child->Invalidate();
}

// --- Rectangle

void Object::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin_ = min;
    anchorMax_ = max;
    Invalidate();
    RefreshSize();
}

void Object::SetPivot(Vec2 pivot) {
    if (pivot_ == pivot) return;
    pivot_ = pivot;
    Invalidate();
}

void Object::SetAnchoredPosition(Vec2 position) {
    if (anchoredPosition_ == position) return;
    anchoredPosition_ = position;
    Invalidate();
}

void Object::SetSizeDelta(Vec2 size) {
    sizeDelta_ = size;
    RefreshSize();
}

void Object::SetSize(Vec2 size) {
    SetSizeDelta(sizeDelta_ + size - size_);
}

Rect Object::rect() const {
    return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y};
}

void Object::RefreshSize() {
    const Vec2 span = parent_ ? parent_->size_ * (anchorMax_ - anchorMin_) : Vec2{};
    const Vec2 size = span + sizeDelta_;
    if (size == size_) return;
    size_ = size;
    // The children hang on this rectangle, this object's own place does not.
    for (const auto& child : children_) child->Invalidate();
    for (size_t i = 0; i < components_.size(); ++i)
        if (components_[i]->active_) components_[i]->OnResize();
    EachSafely(children_, [](Object& child) { child.RefreshSize(); });
}

// --- How it is drawn

void Object::SetAlpha(float alpha) {
    alpha_ = alpha;
}

float Object::worldAlpha() const {
    float alpha = 1;
    for (const Object* at = this; at; at = at->parent_) alpha *= at->alpha_;
    return alpha;
}

void Object::SetOrder(std::optional<int> order) {
    order_ = order;
}

int Object::worldOrder() const {
    std::optional<int> order;
    int shift = 0;
    for (const Object* at = this; at; at = at->parent_) {
        if (!order) order = at->order_;
        shift += at->orderShift;
    }
    return order.value_or(0) + shift;
}

}  // namespace engine
