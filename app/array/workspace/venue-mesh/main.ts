// The model of the real venue, and the sound on its surface.
import './placement-controls'
import './heatmap-controls'
