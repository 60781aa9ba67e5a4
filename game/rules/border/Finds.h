#pragma once

namespace duskvale {

// What a run finds for the player to keep. The link to the server derives from it and reports them; without one, as in
// a run that is only played again, nothing happens.
class Finds {
  public:
    virtual ~Finds() = default;

    static Finds& Now();
    static void Use(Finds* finds);

    // An AchieveIds; it may have been found before.
    virtual void Achievement(int /*id*/) {}
    virtual void Soul(int /*monsterId*/) {}
    // Of a memory: a FragmentIds, or one that the tables give to a monster or a cell.
    virtual void Fragment(int /*id*/) {}
    // Of crystals, by its id; it may have been found before.
    virtual void CrystalFormula(int /*id*/) {}
};

}  // namespace duskvale
