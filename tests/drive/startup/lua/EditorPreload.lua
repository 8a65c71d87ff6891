return require "preload"
