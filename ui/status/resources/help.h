#pragma once
// The topics that the status centre's windows open, as the help files have them: "Home [200]".

// ---- vrkatsa.hlp ------------------------------------------------------------------------------------------

#define IDH_HOME 200
#define IDH_FEATURES 201
#define IDH_TROUBLE 211
#define IDH_INK 218
#define IDH_CONTENTS 219
#define IDH_CONTACT 220
#define IDH_ADVANCED 221
#define IDH_DOS 224
#define IDH_SUPPLIES 253
#define IDH_ALIGNING 261
#define IDH_INSTALLING 262
#define IDH_NEW_CARTRIDGES 263
#define IDH_ALIGNMENT 264
#define IDH_CLEANING 265
#define IDH_PAPER_SENSOR 266
#define IDH_REGISTERING 267
#define IDH_SAVING_INK 984

// ---- vrkazuno.hlp and vrkazpp.hlp -------------------------------------------------------------------------

#define IDH_COUNTING 577
#define IDH_PRIVACY 578
