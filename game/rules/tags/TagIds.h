/*
 * Gives the tag ids used in rule code one spelling each, so that a mistyped name fails to compile
 * instead of silently matching nothing. TagMap compares ids as whole strings, case included, so a
 * value here must equal the id its tag carries. Being inline, each constant is one object shared
 * by all the files that include this header.
 */
#pragma once
#include <string>

namespace duskvale {

// The ids of the tags that rules name.
struct TagIds {
    inline static const std::string LiuXue = "LiuXue";
    inline static const std::string SiLie = "SiLie";
    inline static const std::string RanShao = "RanShao";
    inline static const std::string DianRan = "DianRan";
    inline static const std::string ChuanTou = "ChuanTou";
    inline static const std::string QinShi = "QinShi";
    inline static const std::string DianKuang = "DianKuang";
    inline static const std::string ZuZhou = "ZuZhou";
    inline static const std::string YuanHen = "YuanHen";
    inline static const std::string FaDun = "FaDun";
    inline static const std::string BiHu = "BiHu";
    inline static const std::string DongJie = "DongJie";
    inline static const std::string DongShang = "DongShang";
    inline static const std::string JuWu = "JuWu";
    inline static const std::string GuWu = "GuWu";
    inline static const std::string ShouPai = "ShouPai";
    inline static const std::string HuiShang = "HuiShang";
    inline static const std::string JianShang = "JianShang";
    inline static const std::string FaGuang = "FaGuang";
    inline static const std::string ZhongDu = "ZhongDu";
    inline static const std::string JuDu = "JuDu";
    inline static const std::string PoJia = "PoJia";
    inline static const std::string FanShe = "FanShe";
    inline static const std::string HuiFu = "HuiFu";
    inline static const std::string ShiJianJiaoNang = "ShiJianJiaoNang";
    inline static const std::string XuanYun = "XuanYun";
    // The ninja constants do not repeat their values as the others do: Ninja1 stands for the id
    // "RenShuPo", so a search for that id in rule code must look for Ninja1.
    inline static const std::string Ninja1 = "RenShuPo";
    inline static const std::string Ninja2 = "RenShuKang";
    inline static const std::string Ninja3 = "RenShuJi";
};

}  // namespace duskvale
