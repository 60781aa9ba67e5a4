#pragma once

namespace duskvale {

// The ids of the monsters that rules speak of by name, in the table "monster".
struct MonsterIds {
    enum Id : int {
        Piglet = 2,
        Spiderling = 21,
        VioletSlime = 26,
        SpiderQueen = 29,
        CurseWitch = 30,
        SmallApe = 33,
        BigApe = 34,
        ApeKing = 35,
        FireSprout = 39,
        ExplodingTree = 40,
        QuizMaster = 47,
        BetaRecruit = 52,
        BetaGuard = 57,
        BetaPrincess = 58,
        Snake = 60,
        QueenMirage = 64,
        ShadowWolf = 65,
        ShadowHusk = 66,
        Shade = 67,
        ShadowArcher = 68,
        DarkWisp = 69,
        DarkKnight = 70,
        ChaosOoze = 71,
        NightBloom = 72,
        VoidRift = 73,
        EvilEye = 74,
        FireBall = 75,
        GreenBall = 76,
        DarkBall = 77,
        LostBean = 78,
        LostRobe = 79,
        LostCharm = 80,
        VoidSwordsman = 82,
        Furnace = 83,
        Snail = 86,
    };
};

}  // namespace duskvale
