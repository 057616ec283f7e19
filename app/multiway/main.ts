import './layout/present-layout'
import './mode'
import './results/stored-result'
