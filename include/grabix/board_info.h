/* What a board says of itself. */
#ifndef GRABIX_BOARD_INFO_H
#define GRABIX_BOARD_INFO_H

#include <stdint.h>

typedef struct {
    uint32_t size; /* of this record in bytes */
    uint32_t typeCode;
    uint32_t serialNumber;
    uint16_t pciDevice;
    uint16_t pciVendor;
    uint32_t releaseState;
    uint32_t revision;
    uint32_t maxClockFrequency;
    uint32_t reserved28;
    uint32_t specificInfo; /* bit 0: see the phase-locked loops; bit 1: LVDS signals */
    uint32_t busType;      /* 1 and 4 have a chassis and a slot */
    char name[52];
    uint32_t externalLines;
    uint32_t synlinkLines;
    uint32_t reserved100[2];
    uint32_t clockGenerator; /* 1 FS6377, 2 CGS410 */
    uint32_t chassis;
    uint32_t slot;
    uint32_t calibrationDate; /* seconds since 1904 */
    uint32_t isoInputs;
    uint32_t isoOutputs;
    uint32_t maxLaneWidth;
    uint32_t laneWidth;
    uint32_t units; /* its ports */
    uint32_t reachesAbove4GB;
    uint32_t sensorType;
    int32_t status;
} GrabixBoardInfo;

#endif
