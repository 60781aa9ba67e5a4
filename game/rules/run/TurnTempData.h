#pragma once
#include <array>
#include <set>
#include <string>

#include "game/rules/Fwd.h"

namespace duskvale {

// Marks that live for one turn, so that one rule does not act twice on the same cell, card or group.
class TurnTempData {
  public:
    enum Purpose { Divide, GeBuLin, AttackMark, BtfsAttack, Combine, PurposeCount };

    // False when the mark was there already.
    static bool AddData(Purpose purpose, const std::string& subKey);
    static void RemoveData(Purpose purpose, const std::string& subKey);
    static bool CheckData(Purpose purpose, const std::string& subKey);
    static bool AddData(Purpose purpose, Cell cell) { return AddData(purpose, Key(cell)); }
    static void RemoveData(Purpose purpose, Cell cell) { RemoveData(purpose, Key(cell)); }
    static bool CheckData(Purpose purpose, Cell cell) { return CheckData(purpose, Key(cell)); }

    // How many different mages have hit in this turn, with this one.
    static int AddBtfsAttack(int dataId);

    static void Clear();

    // All marks, by purpose.
    using Marks = std::array<std::set<std::string>, PurposeCount>;
    static Marks marks;

  private:
    static std::string Key(Cell cell) { return std::to_string(cell.row) + "_" + std::to_string(cell.col); }
};

}  // namespace duskvale
