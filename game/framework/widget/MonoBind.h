#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>

#include "game/framework/widget/BaseUI.h"

namespace duskvale {

// Fills the members of a view with the parts of the same names in a template's instance. A missing one is logged and
// stays empty.
class MonoBind {
  public:
    // Makes the view, binds it and runs its OnCreated.
    template <std::derived_from<BaseUI> T>
    static std::unique_ptr<T> Bind(engine::Object& root) {
        auto view = std::make_unique<T>();
        view->_gameObject = root;
        MonoBind bind(root);
        view->Parts(bind);
        view->OnCreated();
        return view;
    }

    // Whether parts may be found that do not show yet, at any depth.
    enum class Hidden { Ignored, Too };
    explicit MonoBind(engine::Object& root, Hidden hidden = Hidden::Ignored) : root(root), hidden(hidden) {}

    // The child at that path; else the first active object of that name, at any depth, that has such a part.
    template <class T>
    MonoBind& operator()(const char* name, engine::Ref<T>& member) {
        if constexpr (std::same_as<T, engine::Object>) {
            member = Find(name, typeid(T), [](engine::Object&) { return true; });
        } else {
            engine::Object* found =
                Find(name, typeid(T), [](engine::Object& object) { return object.Get<T>() != nullptr; });
            member = found ? found->Get<T>() : nullptr;
        }
        return *this;
    }

  private:
    engine::Object* Find(const char* name, const std::type_info& type, bool (*hasPart)(engine::Object&));

    engine::Object& root;
    Hidden hidden;
};

}  // namespace duskvale
