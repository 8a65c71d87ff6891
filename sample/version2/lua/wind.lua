-- New in version 2: how far the wind has pushed a light thing, in metres, at a time in seconds.
return function(time)
    return 0.4 * math.sin(1.3 * time) + 0.1 * math.sin(3.1 * time)
end
