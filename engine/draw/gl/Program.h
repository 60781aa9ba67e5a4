#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Material.h"

namespace engine::gl {

// A linked shader that sets its uniforms from a material's values, whatever type either side has.
class Program {
  public:
    // None after a failure that the log explains; `name` stands in its message.
    static std::unique_ptr<Program> Make(const std::string& name, const std::string& vertex,
                                         const std::string& fragment);
    // For those without which there is no picture: throws instead.
    static std::unique_ptr<Program> MakeNeeded(const std::string& name, const std::string& vertex,
                                               const std::string& fragment);
    ~Program();

    void Use() const;
    void Set(std::string_view uniform, float x, float y = 0, float z = 0, float w = 0) const;
    void SetUnit(std::string_view sampler, int unit) const;
    // Pictures of the material go to texture units from `firstUnit` on.
    void Apply(const Material& material, int firstUnit) const;

  private:
    struct Uniform {
        std::string name;
        std::string base;  // of "_OtherTexUV": "_OtherTex"
        int location;
        unsigned type;
    };
    explicit Program(unsigned id);
    void SetValue(const Uniform& uniform, const float (&value)[4]) const;
    const Uniform* Find(std::string_view name) const;

    unsigned id_;
    std::vector<Uniform> uniforms_;
};

}  // namespace engine::gl
