#pragma once

// The names of all sounds. A clip is called "<prefix><name>": "ui_openMenu", "voice_John1", "effect_bomb". Music is
// listed with its prefix: "bg_title". The numbers of sounds stand in animations and tables: new ones go to the end.

// clang-format off
#define DUSKVALE_BG_SOUNDS(X) \
    X(bg_title) X(bg_level_c_1) X(bg_story_c_1) X(bg_endless) X(bg_level_c_0) X(bg_level_c_2) X(bg_level_c_3) \
    X(bg_level_c_4) X(bg_level_c_5) X(bg_story_c_2) X(bg_story_c_3) X(bg_pvp_l_1) X(bg_pvp_b_1) X(bg_pvp_l_2) \
    X(bg_pvp_b_2) X(bg_login) X(bg_pvp_l_3) X(bg_level_c_6)
// clang-format on

// clang-format off
#define DUSKVALE_UI_SOUNDS(X) \
    X(gameButton) X(normalButton) X(openMenu) X(screenTouch)
// clang-format on

// clang-format off
#define DUSKVALE_VOICE_SOUNDS(X) \
    X(John1) X(Angela1) X(Douglas1) X(Simone1) X(Upando1) X(queen_1) X(queen_2) X(queen_3) X(monkey1) X(monkey2) \
    X(monkey3) X(monkey4) X(monkey5) X(monkey6)
// clang-format on

// clang-format off
#define DUSKVALE_EFFECT_SOUNDS(X) \
    X(none) X(armorBreak) X(axe) X(blade1) X(blade2) X(blood) X(blood2) X(bomb) X(bombFly) X(book) X(boomerang) \
    X(bow) X(bowHit) X(broadsword) X(cardDiscard) X(cardMove1) X(cardMove2) X(cardMove3) X(clock) X(coin1) X(coin2) \
    X(coin3) X(coin4) X(crystalDamage) X(demon) X(diamond) X(diamond2) X(dissolve) X(divide) X(dodge) X(equip1) \
    X(explosive1) X(explosive2) X(explosive3) X(explosive4) X(fire) X(fireworks) X(flash1) X(flash2) X(flash3) \
    X(flash4) X(flash5) X(flash6) X(flash7) X(flash8) X(flash9) X(flute) X(food1) X(food2) X(frog) X(hammer) X(heal) \
    X(heartBeat) X(hold) X(hookHit) X(hp1) X(hp2) X(hurt1) X(hurt2) X(immune) X(mace) X(mace2) X(magic1) X(magic2) \
    X(magic3) X(magic4) X(magic5) X(magic6) X(magic7) X(magic8) X(magic9) X(magic10) X(magic11) X(magic12) \
    X(magic13) X(magic14) X(magic15) X(magic16) X(magicTail) X(magicTail2) X(mirror) X(moveIn) X(moveIn2) X(moveOut) \
    X(moveOut2) X(poison) X(punch) X(punch2) X(purify) X(raven) X(scratch) X(shovel) X(shovel2) X(spark) X(spider) \
    X(stone) X(swipe) X(thunder) X(thunder2) X(thunder3) X(waterOut) X(roar) X(roarAttack) X(target1) X(target2) \
    X(win) X(carMove) X(heartMonitor) X(jarBroken) X(rainFall) X(whiteNoise) X(shutDown) X(lose) X(light1) X(light2) \
    X(correct) X(wrong) X(timeout) X(timeTick) X(attraction) X(brokenThings) X(cry1) X(cry2) X(openMenu) \
    X(fistFight) X(guardRoar1) X(guardRoar2) X(drink) X(bounce1) X(bounce2) X(bounce3) X(throwThing) X(crush) \
    X(waterBall) X(fireBall1) X(fireBall2) X(fireBall3) X(freeze) X(mark) X(safe1) X(safe2) X(safe3) X(safe4) \
    X(safe5) X(safe6) X(safe7) X(safe8) X(safe9) X(safe10) X(warning) X(bookFall) X(frogFast) X(bye) X(snakeAttack) \
    X(cheer) X(niceWork) X(star1) X(star2) X(star3) X(boxOpen) X(coldWind) X(warmWind) X(bone) X(iceFall) X(weapon1) \
    X(weapon2) X(weapon3) X(weapon4) X(kill) X(purifyAll) X(magicPath) X(magicPath2) X(magicPath3) X(iceCrack) \
    X(eat) X(eat2) X(refine) X(refineCompleted) X(muddy) X(select1) X(select2) X(darkCrazy) X(stroke1) X(bookClose) \
    X(cardConfirm) X(cardConfirm2) X(cardMove) X(cardUnfold) X(pageRoll) X(sparkle) X(curse) X(environmentLoop1) \
    X(flash_x1) X(flash_x2) X(light_x1) X(light_x2) X(light_x3) X(light_x4) X(cheer2) X(flame) X(explosive5) \
    X(explosive6) X(flash_x3) X(magicShield) X(magicFail) X(magicFail2) X(hit1) X(hit2) X(hit3) X(hit4) X(pvpWin) \
    X(hurryUp)
// clang-format on

namespace duskvale {

struct SoundConfig {
#define X(name) name,
    enum class Bg { DUSKVALE_BG_SOUNDS(X) };
    enum class UI { DUSKVALE_UI_SOUNDS(X) };
    enum class Voice { DUSKVALE_VOICE_SOUNDS(X) };
    enum class Effect { DUSKVALE_EFFECT_SOUNDS(X) };
#undef X

    // The name as it is listed above.
    static const char* Name(Bg sound);
    static const char* Name(UI sound);
    static const char* Name(Voice sound);
    static const char* Name(Effect sound);
};

}  // namespace duskvale
