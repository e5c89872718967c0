#!/bin/bash
# jobs.sh MEGABYTES   prints how many processes of that size can run side by side.
set -euo pipefail

# Prints a limit of the container, from control groups v2 or, on older systems, v1. Without a limit, it is "max", -1 or
# empty.
group() { cat "/sys/fs/cgroup/$1" 2>/dev/null || cat "/sys/fs/cgroup/$2" 2>/dev/null || true; }

jobs=$(($(nproc) + 2))  # more than cores, as some processes wait for the disk
quota=$(group cpu.max cpu/cpu.cfs_quota_us)
period=$(group none cpu/cpu.cfs_period_us)
period=${period:-${quota#* }}
quota=${quota% *}
if [[ $quota =~ ^[0-9]+$ ]] && [ $((quota / period + 2)) -lt $jobs ]; then jobs=$((quota / period + 2)); fi

free=$(awk '/^MemAvailable:/ {print int($2 / 1024)}' /proc/meminfo)
limit=$(group memory.max memory/memory.limit_in_bytes)
if [[ $limit =~ ^[0-9]+$ ]]; then
    used=$(group memory.current memory/memory.usage_in_bytes)
    cached=$(group memory.stat memory/memory.stat | sed -En 's/^(total_)?inactive_file //p' | tail -n 1)
    left=$(((limit - used + cached) >> 20))  # the system drops cached files when it needs their memory
    free=$((left < free ? left : free))
fi
if [ $((free / $1)) -lt $jobs ]; then jobs=$((free / $1)); fi
echo $((jobs > 1 ? jobs : 1))
