#pragma once

// A file as other programs write them: with all that this one reads but never writes.
constexpr const char* kForeignArtwork = R"(%!PS-Zentu-3.0 EPSF-3.0
%%Creator: another program
%%CMYKCustomColor: 0 0.2 1 0 (Gold)
%%+ 1 0 0 0 (Sky)
%%BeginProlog
0 0 m 9 9 l S
%%EndProlog
%%BeginSetup
[ 39/quotesingle 128/Adieresis/Aring TE
%LM3_BeginEncoding: _Courier Courier
[/_Courier/Courier 0 0 1 TZ
%LM3_BeginPattern: (Dots)
(Dots) 0 0 10 10 [
(0.5 g) @
_ &
(0 g 2 2 m 2 5 L 5 5 L 2 2 L f) &
] E
%LM3_EndPattern
%LM5_BeginGradient: (Fade)
(Fade) 0 2 Bd
[
%_1 0 50 100 Bs
%_0 0 50 0 Bs
BD
%LM5_BeginGradient: (Glow)
(Glow) 1 3 Bd
%_0 1 1 0 1 0 0 2 30 10 Bs
%_0 0 1 0 (Gold) 0 3 70 50 Bs
%_1 0 0 0 1 50 100 Bs
BD
%%EndSetup
u
0.1 0.2 0.3 Xa 1 0 0 (Red) 0.5 1 XX 2 w [3 1] 0 d
10 10 m 20 30 40 30 v 50 20 60 10 Y b
(Dots) 0 0 1 1 0 0 0 0 0 [1 0 0 1 0 0] p
60 60 m 60 90 L 90 90 L 90 60 L 60 60 L f
U
0 G 1 w
100 10 m 100 40 L 150 40 L 150 10 L 100 10 L
Bb 1 (Fade) 100 25 0 50 1 0 0 1 0 0 Bg b 0 BB
*u 100 100 m 100 150 L 150 150 L 150 100 L 100 100 L f
120 120 m 130 120 L 130 130 L 120 120 L
Bb 1 (Glow) 125 125 30 25 1 0 0 1 0 0 Bg f 0 BB *U
0 0 m 5000 0 L (N) *
/_Courier 12 14 0 0 z [1 0 0 1 10 180] e 2 (LO) t 2 (OL) t
2 To 1 0 0 1 10 120 0 Tp TP /_Courier 10 9 -2 Tf 90 Tz 2 Ts 12 0 Tl
1 0 0 1 10 120 Tm (A) Tx 0 1 -1 0 20 120 Tm T* 1 2 Td (T) Tx (AT) TX TO
%LM5_BeginRaster
[2 0 0 2 20 100] 0 0 4 2 4 2 2 1 0 0 0 0 XI
%1BE4
%LM5_EndRaster
F
%%BeginDocument: placed
0 0 m 9 9 l S
%%EOF
%%EndDocument
%%EOF
)";
