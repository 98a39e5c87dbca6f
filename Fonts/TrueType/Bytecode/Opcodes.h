#pragma once

#include <cstdint>

// By their names in the TrueType format. Where the low bits are flags, this is the first of its kind.
// clang-format off
enum Opcode : uint8_t {
    kSVTCA = 0x00, kSPVTCA = 0x02, kSFVTCA = 0x04, kSPVTL = 0x06, kSFVTL = 0x08, kSPVFS = 0x0A, kSFVFS, kGPV, kGFV,
        kSFVTPV, kISECT,
    kSRP0 = 0x10, kSRP1, kSRP2, kSZP0, kSZP1, kSZP2, kSZPS, kSLOOP, kRTG, kRTHG, kSMD, kELSE, kJMPR, kSCVTCI, kSSWCI,
        kSSW,
    kDUP = 0x20, kPOP, kCLEAR, kSWAP, kDEPTH, kCINDEX, kMINDEX, kALIGNPTS, kPushAdvanceWidth, kUTP, kLOOPCALL, kCALL,
        kFDEF, kENDF, kMDAP,
    kIUP = 0x30, kSHP = 0x32, kSHC = 0x34, kSHZ = 0x36, kSHPIX = 0x38, kIP, kMSIRP, kALIGNRP = 0x3C, kRTDG, kMIAP,
    kNPUSHB = 0x40, kNPUSHW, kWS, kRS, kWCVTP, kRCVT, kGC, kSCFS = 0x48, kMDCurrent, kMDOriginal, kMPPEM, kMPS, kFLIPON,
        kFLIPOFF, kDEBUG,
    kLT = 0x50, kLTEQ, kGT, kGTEQ, kEQ, kNEQ, kODD, kEVEN, kIF, kEIF, kAND, kOR, kNOT, kDELTAP1, kSDB, kSDS,
    kADD = 0x60, kSUB, kDIV, kMUL, kABS, kNEG, kFLOOR, kCEILING, kROUND, kNROUND = 0x6C,
    kWCVTF = 0x70, kDELTAP2, kDELTAP3, kDELTAC1, kDELTAC2, kDELTAC3, kSROUND, kS45ROUND, kJROT, kJROF, kROFF,
        kReserved, kRUTG, kRDTG, kSANGW, kAA,
    kFLIPPT = 0x80, kFLIPRGON, kFLIPRGOFF, kSCANCTRL = 0x85, kSDPVTL, kGETINFO = 0x88, kIDEF, kROLL, kMAX, kMIN,
        kSCANTYPE, kINSTCTRL, kAdjustNearerEnd,
    kAdjustFirstEnd = 0x90,
    kPUSHB = 0xB0, kPUSHW = 0xB8,
    kMDRP = 0xC0, kMIRP = 0xE0,
};
// clang-format on

constexpr int kShortPushes = 8; // PUSHB and PUSHW have as many forms, for one value and more
